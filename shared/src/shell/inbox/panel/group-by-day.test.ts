/*
 * Checks groupByDay against a fixed clock of 00:10 on 1 January 2027, so that the result does not
 * depend on the day of the run.
 */
import { expect, test } from 'vitest';
import { groupByDay } from './group-by-day';

test('groups messages by day, and counts the newest as today even if the clock is a day behind', () => {
  const times = [new Date(2027, 0, 2, 9), new Date(2027, 0, 1, 0, 5), new Date(2026, 11, 31, 0, 5)];
  // The old date and the null both land in 更早, hence its count of 2.
  const messages = [...times.map((time) => time.toISOString()), '2026-12-01T08:00:00', null].map(
    (created_at, id) => ({ id, created_at }),
  );
  const groups = groupByDay(messages, new Date(2027, 0, 1, 0, 10));
  expect(groups.map(([day, items]) => [day, items.length])).toEqual([
    ['今天', 2],
    ['昨天', 1],
    ['更早', 2],
  ]);
});
