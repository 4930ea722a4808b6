import { expect, test } from 'vitest';
import {
  formatTimeDisplay,
  getScheduleFrequencyFields,
  mergeScheduleFrequencyFields,
} from './schedule-frequency';

test.each([
  ['  0   9 * * * ', 'daily 09:00 1'],
  ['30 08 * * 5,1,1', 'weekly 08:30 1,5'],
  ['0 9 * * 6,0', 'weekly 09:00 6,7'],
  ['30 8 * * 1,5-7', 'weekly 08:30 1,5,6,7'],
  ['30 8 15 * *', 'monthly 08:30 1'],
  ...['every day', ' ', '*/5 8 * * *', '60 8 * * *', '0 24 * * *', '0 8 * 2 *', '0 8 1 * 1', '0 8 * * 8'].map(
    (invalid) => [invalid, 'daily 09:00 1'],
  ),
])('shows "%s" as %s', (cron, shown) => {
  const { frequency, time, weekdays } = getScheduleFrequencyFields({ schedule_cron: cron });
  expect(`${frequency} ${time} ${weekdays.join()}`).toBe(shown);
});

test.each([
  ['0 9 10 * *', { time: '10:30' }, '30 10 10 * *'],
  ['0 9 10 * *', { frequency: 'daily' }, '0 9 * * *'],
  ['every day', { frequency: 'weekly' }, '0 9 * * 1'],
  ['0 9 * * 1,2', { frequency: 'daily' }, '0 9 * * *'],
  ['30 8 * * 1,5-7', { time: '10:00' }, '0 10 * * 1,5,6,0'],
] as const)('changes "%s" by %j to "%s"', (cron, change, changed) =>
  expect(mergeScheduleFrequencyFields({ schedule_cron: cron }, change)).toEqual({ schedule_cron: changed }),
);

test.each([
  ['00:30', '12:30 上午'],
  ['12:00', '12:00 下午'],
  ['13:05', '01:05 下午'],
  ['9', '09:00 上午'],
  ['abc', 'abc'],
])('shows %s as %s', (time, shown) => expect(formatTimeDisplay(time)).toBe(shown));
