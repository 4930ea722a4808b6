import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, it } from 'vitest';
import { testService } from '../../../../service/testing';
import { AuthProvider, useAuthContext } from '@/core/auth';
import { AccountScope } from '@/core/auth/AccountScope';
import type { ApiResult } from '@/core/http';
import { loadedData, useReading, type ReadingOptions } from '.';

const service = testService();

const Account = ({ children }: { children?: ReactNode }) => (
  <AuthProvider>
    <AccountScope>{children}</AccountScope>
  </AuthProvider>
);

/** A list whose responses the test controls. */
function slowList() {
  const requests: { name: string; signal: AbortSignal; answer: (result: ApiResult<string[]>) => void }[] = [];
  return {
    requests,
    read: (name: string) => (signal: AbortSignal) =>
      new Promise<ApiResult<string[]>>((answer) => requests.push({ name, signal, answer })),
    answer: (at: number, ...data: string[]) => act(async () => requests[at]!.answer({ data, status: 200 })),
    refuse: (at: number) => act(async () => requests[at]!.answer({ error: '服务繁忙', status: 503 })),
  };
}

async function open(first: string | null, options?: ReadingOptions) {
  const list = slowList();
  let drawn = 0;
  const screen = renderHook(
    ({ name }) => ({
      drawn: (drawn += 1),
      list: useReading(name === null ? null : ['list', name], list.read(name ?? ''), options),
      auth: useAuthContext(),
    }),
    { wrapper: Account, initialProps: { name: first } },
  );
  await waitFor(() => expect(screen.result.current.auth.loading).toBe(false));
  const waitForRequests = (count: number) => waitFor(() => expect(list.requests).toHaveLength(count));
  return { ...list, ...screen, waitForRequests, now: () => screen.result.current.list };
}

it('keeps the data while reading again and after a failure, and retries when the user returns', async () => {
  service.signIn('complete');
  const { now, waitForRequests, answer, refuse, result } = await open('a');
  expect(now()).toMatchObject({ state: 'loading', isLoading: true });
  await waitForRequests(1);
  await refuse(0);
  expect(now()).toMatchObject({ state: 'failed', isLoading: false, failure: { error: '服务繁忙' } });

  await act(async () => void now().retry());
  expect(now()).toMatchObject({ isLoading: true, failure: null });
  await answer(1, 'Müller');
  expect(now()).toMatchObject({ data: ['Müller'], isLoading: false });

  await act(async () => void now().retry());
  expect(now()).toMatchObject({ data: ['Müller'], isLoading: false });
  await refuse(2);
  expect(now()).toMatchObject({ data: ['Müller'], isLoading: false, failure: { status: 503 } });
  await act(async () => window.dispatchEvent(new Event('focus')));
  expect(now()).toMatchObject({ data: ['Müller'], failure: null });
  await answer(3, 'Müller', 'Rossi');
  expect(loadedData(now())).toEqual(['Müller', 'Rossi']);

  const { drawn } = result.current;
  const again = now().retry();
  await answer(4, 'Müller', 'Rossi');
  expect(await again).toEqual(['Müller', 'Rossi']);
  expect(result.current.drawn).toBe(drawn);
});

it("never returns another key's data, unless keepPreviousData is set", async () => {
  service.signIn('complete');
  const plain = await open('a');
  await plain.waitForRequests(1);
  plain.rerender({ name: 'b' });
  await plain.waitForRequests(2);
  expect(plain.requests[0]!.signal.aborted).toBe(true);
  await plain.answer(1, 'of b');
  await plain.answer(0, 'of a');
  expect(loadedData(plain.now())).toEqual(['of b']);
  plain.rerender({ name: 'a' });
  expect(plain.now()).toMatchObject({ state: 'loading', isLoading: true });
  plain.rerender({ name: null });
  expect(plain.now()).toMatchObject({ state: 'loading', isLoading: false });
  await act(async () => void plain.now().retry());
  expect(plain.requests).toHaveLength(3);

  const search = await open('a', { keepPreviousData: true });
  await search.waitForRequests(1);
  await search.answer(0, 'of a');
  search.rerender({ name: 'b' });
  expect(search.now()).toMatchObject({ data: ['of a'], isLoading: true });
  await search.waitForRequests(2);
  await search.answer(1, 'of b');
  expect(search.now()).toMatchObject({ data: ['of b'], isLoading: false });
});

it('returns cached data when mounted again, unless discardOnClose is set', async () => {
  service.signIn('complete');
  for (const [discardOnClose, data] of [
    [false, ['Müller']],
    [true, undefined],
  ] as const) {
    const { waitForRequests, answer, now, rerender } = await open('a', { discardOnClose });
    await waitForRequests(1);
    await answer(0, 'Müller');
    rerender({ name: 'b' });
    await waitForRequests(2);
    rerender({ name: 'a' });
    expect(loadedData(now())).toEqual(data);
    await waitForRequests(3);
  }
});

it('ignores pending responses that are older than a change or a retry', async () => {
  service.signIn('complete');
  const { now, waitForRequests, answer, requests } = await open('a');
  await waitForRequests(1);
  await act(async () => void now().retry());
  expect(requests[0]!.signal.aborted).toBe(true);
  await answer(0, 'too old');
  expect(now().isLoading).toBe(true);
  await answer(1, 'Müller');

  await act(async () => void now().retry());
  await act(async () => now().change((names) => [...names, 'Rossi']));
  await answer(2, 'Müller');
  expect(loadedData(now())).toEqual(['Müller', 'Rossi']);
  await answer(3, 'Müller', 'Rossi', 'Silva');
  expect(loadedData(now())).toEqual(['Müller', 'Rossi', 'Silva']);
});

it("is signed out for guests, and never returns another user's data", async () => {
  const { now, waitForRequests, answer, requests, result } = await open('a', { freshForMs: 60_000 });
  await act(async () => undefined);
  expect(requests).toHaveLength(0);
  expect(now()).toMatchObject({ state: 'signedOut', isLoading: false });
  const signIn = (userId: string) =>
    act(() =>
      result.current.auth.setAuthData({
        userId,
        accessToken: userId,
        refreshToken: userId,
        expiresAt: new Date(Date.now() + 3_600_000),
      }),
    );
  await signIn('first');
  await waitForRequests(1);
  await answer(0, 'of the first');
  await signIn('second');
  expect(now()).toMatchObject({ state: 'loading', isLoading: true });
  await waitForRequests(2);
  await signIn('first');
  expect(now()).toMatchObject({ state: 'loading', isLoading: true });
});
