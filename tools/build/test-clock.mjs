// @ts-check
/**
 * The unit tests' time, loaded before everything else in their processes. It starts on an ordinary working day and then
 * runs on, so results depend neither on the machine's date nor on its time zone.
 */
const start = process.env['TEST_TIME'] ?? '2026-11-18 10:30 Asia/Shanghai';
const [day, time, zone] = start.split(' ');
process.env['TZ'] = zone;
const RealDate = Date;
const ahead = new RealDate(`${day}T${time}`).getTime() - RealDate.now();
if (!zone || Number.isNaN(ahead))
  throw new Error(`TEST_TIME is "${start}", not "2026-11-18 10:30 Asia/Shanghai"`);

const realNow = RealDate.now;
RealDate.now = () => realNow() + ahead;
globalThis.Date = new Proxy(RealDate, {
  apply: () => new Date().toString(),
  construct: (target, values, newTarget) =>
    Reflect.construct(target, values.length ? values : [RealDate.now()], newTarget),
});
RealDate.prototype.constructor = Date;

// Without a date, these format the current time.
const { prototype } = Intl.DateTimeFormat;
const { formatToParts } = prototype;
const getFormat = Object.getOwnPropertyDescriptor(prototype, 'format')?.get;
prototype.formatToParts = function (date = Date.now()) {
  return formatToParts.call(this, date);
};
Object.defineProperty(prototype, 'format', {
  get() {
    const format = getFormat?.call(this);
    return (/** @type {Date | number} */ date = Date.now()) => format(date);
  },
});
