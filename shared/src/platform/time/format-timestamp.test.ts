import { afterAll, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  formatDesktopRelativeTimestamp,
  formatEmailTimestamp,
  formatRelativeOrFullTimestamp,
  formatUtcToLocal,
} from './format-timestamp';

// The local time is Friday, 10:00 (UTC+8).
beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  vi.useFakeTimers({ now: new Date('2025-03-07T02:00:00Z') });
});
afterAll(() => {
  vi.unstubAllEnvs();
});

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

describe('the same moment in a chat, a file list and a mail list', () => {
  it.each([
    [-HOUR, '刚刚', '刚刚', '刚刚'],
    [59_999, '刚刚', '刚刚', '刚刚'],
    [MINUTE, '1分钟前', '1分钟前', '1分钟前'],
    [HOUR - 1, '59分钟前', '59分钟前', '59分钟前'],
    [2 * HOUR, '2025/03/07 08:00:00', '08:00:00', '08:00'],
    [23 * HOUR, '2025/03/06 11:00:00', '昨天 11:00:00', '昨天 11:00'],
    [30 * HOUR, '2025/03/06 04:00:00', '1天前', '昨天 04:00'],
    [40 * HOUR, '2025/03/05 18:00:00', '1天前', '1天前'],
    [7 * 24 * HOUR, '2025/02/28 10:00:00', '7天前', '2025/02/28'],
    [7 * 24 * HOUR + 1, '2025/02/28 09:59:59', '2025/02/28', '2025/02/28'],
  ])('%i ms ago: %s', (elapsed, inChat, inFiles, inMails) => {
    const moment = new Date(Date.now() - elapsed);
    expect(formatRelativeOrFullTimestamp(moment)).toBe(inChat);
    expect(formatDesktopRelativeTimestamp(moment)).toBe(inFiles);
    expect(formatEmailTimestamp(moment.toISOString())).toBe(inMails);
  });
});

it.each([
  ['2025-03-01T10:00:00', undefined, '2025-03-01 18:00'],
  ['2025-03-01T10:00:00.123456', 'yyyy/mm/dd hh:MM:ss', '2025/03/01 18:00:00'],
  ['2025-03-01 10:00:00+08:00', 'hh:MM:ss', '10:00:00'],
  ['2025-03-01T20:05:09Z', 'yyyy-mm-dd, mm', '2025-03-02, mm'],
  ['no time', undefined, ''],
  ['', undefined, ''],
  [null, undefined, ''],
])('%s as %s is %j', (timestamp, pattern, expected) =>
  expect(formatUtcToLocal(timestamp, pattern)).toBe(expected),
);

it('uses the time zone of mails, and returns invalid times unchanged', () => {
  expect(formatEmailTimestamp('2025-03-07T08:30:00')).toBe('08:30');
  expect(formatEmailTimestamp('Fri, 07 Mar 2025 00:30:00 +0000')).toBe('08:30');
  expect(formatEmailTimestamp('yesterday-ish')).toBe('yesterday-ish');
});
