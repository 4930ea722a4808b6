import { act, render, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { formatRelativeTime, useTimeText, useIsBefore } from '.';

test('a relative time is updated at midnight, and renders only when its text changes', async () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 57) });
  const updated = new Date(2026, 11, 31, 9, 5).toISOString();
  let renderCount = 0;
  function Row() {
    renderCount += 1;
    return useTimeText(() => formatRelativeTime(updated));
  }
  const { container } = render(<Row />);
  expect(container.textContent).toBe('今天 09:05');
  await act(() => vi.advanceTimersByTimeAsync(10 * 60_000));
  expect([container.textContent, renderCount]).toEqual(['昨天 09:05', 2]);
});

test('a time reached while the computer sleeps is noticed within a minute after it wakes up', async () => {
  vi.useFakeTimers({ now: 0 });
  const { result } = renderHook(() => useIsBefore(5 * 3_600_000));
  expect(result.current).toBe(true);
  vi.setSystemTime(10 * 3_600_000);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(result.current).toBe(false);
});
