import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import type { ApiResult } from './api-result';
import { poll } from './poll';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const good = (data: number): ApiResult<number> => ({ data, status: 200 });
const bad: ApiResult<number> = { error: '断了', status: 500 };

test.each([
  ['its end', [good(1), bad, good(3)], { end: 'done', answer: 3 }],
  ['too many failures in a row', [good(1), bad, bad], { end: 'failed', failure: bad, last: 1 }],
  ['its last request', [good(1), good(1), good(1), good(2)], { end: 'timeout', last: 2 }],
])('follows a job until %s', async (_, answers, end) => {
  const left = [...answers];
  const run = poll({
    ask: async () => left.shift() ?? bad,
    ended: (n) => n === 3,
    every: 1000,
    atMost: 4,
    failuresAllowed: 1,
  });
  await vi.runAllTimersAsync();
  expect(await run).toEqual(end);
});

test('stops during a pause when it is aborted', async () => {
  const leaving = new AbortController();
  const ask = vi.fn(async () => good(1));
  const run = poll({
    ask,
    ended: () => false,
    every: 1000,
    atMost: 9,
    failuresAllowed: 0,
    signal: leaving.signal,
  });
  await vi.advanceTimersByTimeAsync(1500);
  leaving.abort();
  expect(await run).toEqual({ end: 'aborted', last: 1 });
  expect(ask).toHaveBeenCalledTimes(2);
});

test('does not count failures while the computer is offline', async () => {
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const ask = vi.fn(async () => (isOnline() ? good(3) : bad));
  const run = poll({ ask, ended: (n) => n === 3, every: 1000, atMost: 2, failuresAllowed: 0 });
  await vi.advanceTimersByTimeAsync(5000);
  isOnline.mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await run).toEqual({ end: 'done', answer: 3 });
});

test('pauses while the session is lost, and continues for the same user only', async () => {
  const tokens = getGlobalAuthTokenStorage();
  const signIn = (userId: string) =>
    tokens.setAllAuthData({
      userId,
      accessToken: `of ${userId}`,
      refreshToken: '',
      expiresAt: new Date(Date.now() + 86_400_000),
    });
  await signIn('ida');
  const ask = vi.fn(async (): Promise<ApiResult<number>> =>
    (await tokens.checkAuthStatus()) ? good(ask.mock.calls.length) : { error: '认证失败', status: 401 },
  );
  const run = poll({ ask, ended: (n) => n === 3, every: 1000, atMost: 9, failuresAllowed: 0 });
  await vi.advanceTimersByTimeAsync(500);
  await tokens.clearAuthData();
  await vi.advanceTimersByTimeAsync(60_000);
  await signIn('tom');
  await vi.advanceTimersByTimeAsync(5000);
  expect(ask).toHaveBeenCalledTimes(2);
  await signIn('ida');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await run).toEqual({ end: 'done', answer: 3 });
});
