import { act, render, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { formatRelativeTime, useByTheClock, useIsBefore } from '.';

test('a text that stays on the screen overnight names the right day, and is drawn anew for that alone', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 57) });
  const updated = new Date(2026, 11, 31, 9, 5).toISOString();
  let drawn = 0;
  function Row() {
    drawn += 1;
    return useByTheClock(() => formatRelativeTime(updated));
  }
  const { container } = render(<Row />);
  expect(container.textContent).toBe('今天 09:05');
  await act(() => vi.advanceTimersByTimeAsync(10 * 60_000));
  expect([container.textContent, drawn]).toEqual(['昨天 09:05', 2]);
  vi.useRealTimers();
});

test('what ends while the computer sleeps has ended a minute after it wakes up, though its timers have rested', async () => {
  vi.useFakeTimers({ now: 0 });
  const { result } = renderHook(() => useIsBefore(5 * 3_600_000));
  expect(result.current).toBe(true);
  vi.setSystemTime(10 * 3_600_000);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(result.current).toBe(false);
  vi.useRealTimers();
});
