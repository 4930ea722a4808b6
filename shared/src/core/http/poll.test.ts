import { beforeEach, expect, test, vi } from 'vitest';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import type { ApiResult } from './api-result';
import { poll } from './poll';

beforeEach(() => vi.useFakeTimers());

const good = (data: number): ApiResult<number> => ({ data, status: 200 });
const bad: ApiResult<number> = { error: '断了', status: 500 };

test.each([
  ['its end', [bad, good(1), bad, good(3)], { end: 'done', result: 3 }],
  ['too many failures in a row', [good(1), bad, bad], { end: 'failed', failure: bad, lastResult: 1 }],
  ['its last request', [good(1), good(1), good(1), good(2)], { end: 'timeout', lastResult: 2 }],
])('follows a job until %s', async (_, answers, end) => {
  const left = [...answers];
  const run = poll({
    request: async () => left.shift() ?? bad,
    hasEnded: (n) => n === 3,
    intervalMs: 1000,
    maxRequests: 4,
    maxFailures: 1,
  });
  await vi.runAllTimersAsync();
  expect(await run).toEqual(end);
});

test('stops during a pause when it is aborted', async () => {
  const leaving = new AbortController();
  const request = vi.fn(async () => good(1));
  const run = poll({
    request,
    hasEnded: () => false,
    intervalMs: 1000,
    maxRequests: 9,
    maxFailures: 0,
    signal: leaving.signal,
  });
  await vi.advanceTimersByTimeAsync(1500);
  leaving.abort();
  expect(await run).toEqual({ end: 'aborted', lastResult: 1 });
  expect(request).toHaveBeenCalledTimes(2);
});

test('does not count failures while the computer is offline', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const run = poll({
    request: async () => (navigator.onLine ? good(3) : bad),
    hasEnded: (n) => n === 3,
    intervalMs: 1000,
    maxRequests: 2,
    maxFailures: 0,
  });
  await vi.advanceTimersByTimeAsync(5000);
  onLine.mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await run).toEqual({ end: 'done', result: 3 });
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
  const statuses: number[] = [];
  const request = async (): Promise<ApiResult<number>> => {
    const isSignedIn = await tokens.checkAuthStatus();
    statuses.push(isSignedIn ? 200 : 401);
    return isSignedIn ? good(1) : { error: '认证失败', status: 401 };
  };
  const run = poll({ request, hasEnded: () => false, intervalMs: 1000, maxRequests: 9, maxFailures: 0 });
  await vi.advanceTimersByTimeAsync(500);
  await tokens.endLostSession('of ida');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(statuses).toEqual([200, 401]);
  await signIn('ida');
  await vi.advanceTimersByTimeAsync(2000);
  expect(statuses).toEqual([200, 401, 200]);
  await signIn('tom');
  expect(await run).toEqual({ end: 'aborted', lastResult: 1 });
  expect(statuses).toEqual([200, 401, 200]);
});
