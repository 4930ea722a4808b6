import { expect, test } from 'vitest';
import { formatOutreachTimezoneLabel } from './timezones';
import {
  buildOutreachScheduleCron,
  buildOutreachWorkHours,
  formatOutreachWorkHoursDetail,
  parseOutreachWorkHours,
} from './work-hours';

test.each([
  ['9:00-17:30', { start: '09:00', end: '17:30', durationHours: 8.5 }],
  ['22:00-06:00', { start: '22:00', end: '06:00', durationHours: 8 }],
  ['09:00-09:00', { start: '09:00', end: '09:00', durationHours: 24 }],
  ['24:00-08:00', null],
  ['9:5-10:00', null],
  [null, null],
])('parses the working hours %s', (text, hours) => expect(parseOutreachWorkHours(text)).toEqual(hours));

test.each([
  ['20:30', 8, '20:30-04:30'],
  ['09:00', 24, '09:00-09:00'],
  ['9', 7.5, '09:00-16:30'],
  ['early', 8, '09:00-17:00'],
])('builds the working hours from %s for %d hours', (start, hours, text) =>
  expect(buildOutreachWorkHours(start, hours)).toBe(text),
);

test.each([
  ['09:30-18:00', [5, 1, 2, 3, 3], '30 9 * * 1-3,5'],
  ['22:00-06:00', [6, 0, 7], '0 22 * * 0,6'],
  ['whenever', [], '0 9 * * 1-5'],
  ['09:00-10:00', [0, 1, 2, 3, 4, 5, 6], '0 9 * * 0-6'],
])('builds for %s on %j the cron schedule %s', (hours, days, cron) =>
  expect(buildOutreachScheduleCron(hours, days)).toBe(cron),
);

test.each([
  ['Asia/Shanghai', 'UTC+8（北京/上海）'],
  ['UTC', 'UTC'],
  ['Europe/Zurich', 'Europe/Zurich'],
])('formats the zone %s as %s', (zone, label) => expect(formatOutreachTimezoneLabel(zone)).toBe(label));

test.each([
  [{ work_hours: ' 9:00-18:00', timezone: 'Asia/Shanghai' }, '9:00 - 18:00 UTC+8（北京/上海）'],
  [{ work_hours: '24:00-18:00', timezone: 'UTC' }, null],
])('formats %j as %s', (schedule, text) => expect(formatOutreachWorkHoursDetail(schedule)).toBe(text));

test('only the display accepts spaces around the dash', () => {
  const work_hours = '09:00 - 18:00';
  expect(formatOutreachWorkHoursDetail({ work_hours })).toBe(work_hours);
  expect(parseOutreachWorkHours(work_hours)).toBeNull();
});
