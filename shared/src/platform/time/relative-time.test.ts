import { expect, test } from 'vitest';
import { formatRelativeTime } from './relative-time';

const now = new Date(2026, 5, 10, 12);
test.each([
  [new Date(2026, 5, 10, 9, 5), '今天 09:05'],
  [new Date(2026, 5, 9, 23, 10), '昨天 23:10'],
  [new Date(2026, 5, 7, 23, 59), '3 天前'],
  [new Date(2026, 5, 1), '6月1日'],
  [new Date(2026, 5, 12, 8), '今天 08:00'],
])('formats %s as "%s"', (date, text) => expect(formatRelativeTime(date.toISOString(), now)).toBe(text));
test('formats invalid times as a dash', () =>
  expect(['', ' ', 'x', null].map((text) => formatRelativeTime(text))).toEqual(['—', '—', '—', '—']));
