import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { formatRelativeTime, useByTheClock } from '.';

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
