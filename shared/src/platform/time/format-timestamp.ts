import { clockTime, twoDigits } from './digits';
import { readUtc } from './normalize-utc';

type Timestamp = string | Date | null | undefined;

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const isValid = (moment: Date): boolean => !Number.isNaN(moment.getTime());

const formatDate = (moment: Date): string =>
  [
    String(moment.getFullYear()).padStart(4, '0'),
    twoDigits(moment.getMonth() + 1),
    twoDigits(moment.getDate()),
  ].join('/');
const formatTime = (moment: Date): string => `${clockTime(moment)}:${twoDigits(moment.getSeconds())}`;

/** "刚刚" or the minutes within the last hour; null for older times. */
function withinTheHour(elapsed: number): string | null {
  if (elapsed < MINUTE) return '刚刚';
  return elapsed < HOUR ? `${Math.floor(elapsed / MINUTE)}分钟前` : null;
}

/** Whether a time is on the local calendar day `daysAgo` before `now`. */
function isCalendarDay(moment: Date, now: number, daysAgo: number): boolean {
  const day = new Date(now);
  day.setDate(day.getDate() - daysAgo);
  return moment.toDateString() === day.toDateString();
}

/** For chat messages: "5分钟前", then the full local date and time. */
export function formatRelativeOrFullTimestamp(value: Timestamp): string {
  const moment = readUtc(value);
  if (!moment) return '';
  return withinTheHour(Date.now() - moment.getTime()) ?? `${formatDate(moment)} ${formatTime(moment)}`;
}

/** For file lists: the time for today, "昨天", "3天前", then the date. */
export function formatDesktopRelativeTimestamp(value: Timestamp): string {
  const moment = readUtc(value);
  if (!moment) return '';
  const now = Date.now();
  const elapsed = now - moment.getTime();
  const recent = withinTheHour(elapsed);
  if (recent) return recent;
  if (isCalendarDay(moment, now, 0)) return formatTime(moment);
  if (elapsed < DAY) return `昨天 ${formatTime(moment)}`;
  return elapsed > 7 * DAY ? formatDate(moment) : `${Math.floor(elapsed / DAY)}天前`;
}

/** For mail lists. Mails contain their time zone, so UTC is not assumed; invalid times are returned unchanged. */
export function formatEmailTimestamp(value: string | null | undefined): string {
  if (!value) return '';
  const moment = new Date(value);
  if (!isValid(moment)) return value;
  const now = Date.now();
  const elapsed = now - moment.getTime();
  const recent = withinTheHour(elapsed);
  if (recent) return recent;
  if (isCalendarDay(moment, now, 0)) return clockTime(moment);
  if (isCalendarDay(moment, now, 1)) return `昨天 ${clockTime(moment)}`;
  return elapsed < 7 * DAY ? `${Math.floor(elapsed / DAY)}天前` : formatDate(moment);
}

/** For cards and tables: in the pattern, "mm" is the month and "MM" the minute. */
export function formatUtcToLocal(value: Timestamp, pattern = 'yyyy-mm-dd hh:MM'): string {
  const moment = readUtc(value);
  if (!moment) return '';
  const [year = '', month = '', day = ''] = formatDate(moment).split('/');
  return pattern
    .replace('yyyy', year)
    .replace('mm', month)
    .replace('dd', day)
    .replace('hh', twoDigits(moment.getHours()))
    .replace('MM', twoDigits(moment.getMinutes()))
    .replace('ss', twoDigits(moment.getSeconds()));
}
