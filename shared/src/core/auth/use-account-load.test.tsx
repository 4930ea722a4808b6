import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { AuthProvider } from './AuthProvider';
import { useAccountLoad } from './use-account-load';

testService({ as: 'complete' });
afterEach(() => vi.useRealTimers());

it('tries a failed load again by itself, at once when the connection is back, and then rests', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const load = vi.fn<() => Promise<boolean>>().mockResolvedValue(false);
  renderHook(() => useAccountLoad(load), { wrapper: AuthProvider });
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(1));
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  expect(load).toHaveBeenCalledTimes(2);
  load.mockResolvedValue(true);
  await act(async () => window.dispatchEvent(new Event('online')));
  expect(load).toHaveBeenCalledTimes(3);
  await act(async () => {
    window.dispatchEvent(new Event('online'));
    await vi.advanceTimersByTimeAsync(120_000);
  });
  expect(load).toHaveBeenCalledTimes(3);
});
