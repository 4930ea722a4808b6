import { beforeEach, describe, expect, it, vi } from 'vitest';
import { addMonths, buildCalendarDays, formatMonthLabel, getMonthKey, parseIsoDate } from './calendar-date';
import { getInitialMonth, isDateInRange, isValidDateRange, resolveDateSelection } from './date-range';

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 6, 15, 23, 30) });
});

it.each([
  ['2026-02', '2026-02-01', '2026-03-14'],
  ['2025-02', '2025-01-26', '2025-03-08'],
  ['', '2026-06-28', '2026-08-08'],
  ['2025-02-03', '2026-06-28', '2026-08-08'],
])('the grid of "%s" runs from %s to %s', (month, first, last) => {
  const days = buildCalendarDays(month);
  expect([days.length, days[0], days.at(-1)]).toEqual([42, first, last]);
  expect(new Set(days).size).toBe(42);
});

it('rejects days that do not exist', () => {
  expect(parseIsoDate('2024-02-29')).toEqual(new Date(2024, 1, 29));
  for (const text of ['2023-02-29', '2025-04-31', '2025-13-01', '2025-00-10', '2025-1-1', '']) {
    expect(parseIsoDate(text)).toBeNull();
  }
  expect(getMonthKey('2023-02-29')).toBe('2026-07');
});

it('moves over year ends and names months without leading zeros', () => {
  expect([addMonths('2025-12', 1), addMonths('2025-01', -1), addMonths('2025-03', -15)]).toEqual([
    '2026-01',
    '2024-12',
    '2023-12',
  ]);
  expect([formatMonthLabel('2025-03'), formatMonthLabel('本月')]).toEqual(['2025年3月', '本月']);
});

describe('range', () => {
  it('is picked with two presses in any order; a third starts a new one', () => {
    const one = resolveDateSelection({ start: '', end: '' }, '2025-03-10');
    expect(resolveDateSelection(one, '2025-03-10')).toEqual({ start: '2025-03-10', end: '2025-03-10' });
    const two = resolveDateSelection(one, '2025-03-05');
    expect(two).toEqual({ start: '2025-03-05', end: '2025-03-10' });
    expect(resolveDateSelection(two, '2025-03-07')).toEqual({ start: '2025-03-07', end: '' });
  });

  it('includes both ends; an open or reversed range includes no day', () => {
    const range = { start: '2025-03-05', end: '2025-03-10' };
    expect(['2025-03-04', '2025-03-05', '2025-03-10'].map((day) => isDateInRange(day, range))).toEqual([
      false,
      true,
      true,
    ]);
    expect(isValidDateRange({ start: '2025-03-05', end: '' })).toBe(false);
    expect(isDateInRange('2025-03-07', { start: '2025-03-10', end: '2025-03-05' })).toBe(false);
  });

  it.each([
    ['2024-05-20', '2024-05'],
    ['2024-05', '2024-05'],
    ['本月', '2026-07'],
    [undefined, '2025-04'],
  ])('opens with initialMonth %s on %s', (initialMonth, month) => {
    expect(getInitialMonth(initialMonth, { start: '2025-03-05', end: '2025-04-10' })).toBe(month);
  });
});
