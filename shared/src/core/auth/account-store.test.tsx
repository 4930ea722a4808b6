import { act, render } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { createStore } from 'zustand';
import { testService } from '../../../../service/testing';
import { defineAccountStore } from './account-store';
import { AuthProvider, useAuthStore } from './AuthProvider';

testService({ as: 'complete' });
const load = vi.fn<() => Promise<boolean>>();
const stop = vi.fn();
let reload: () => void;
let auth: ReturnType<typeof useAuthStore>;

const { Provider, useContext } = defineAccountStore('a CountProvider', 'useCount', (account) => {
  auth = account;
  return {
    store: createStore(() => ({ count: 1 })),
    load,
    follow(again) {
      reload = again;
      return stop;
    },
  };
});
const Count = () => useContext((state) => state.count);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  load.mockReset().mockResolvedValue(false);
  stop.mockReset();
});
async function start() {
  const page = render(
    <AuthProvider>
      <Provider>
        <Count />
      </Provider>
    </AuthProvider>,
  );
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(1));
  return page;
}
const pass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
const back = () => act(async () => window.dispatchEvent(new Event('online')));

it('retries a failed load within a minute, and at once when the connection returns, until it succeeds', async () => {
  await start();
  await pass(15);
  expect(load).toHaveBeenCalledTimes(2);
  await pass(30 * 60);
  const calls = load.mock.calls.length;
  await pass(60);
  expect(load).toHaveBeenCalledTimes(calls + 1);
  load.mockResolvedValue(true);
  await back();
  expect(load).toHaveBeenCalledTimes(calls + 2);
  await back();
  await pass(600);
  expect(load).toHaveBeenCalledTimes(calls + 2);
});

it('retries a load whose code could not be imported', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  load.mockRejectedValueOnce(new TypeError('Failed to fetch dynamically imported module'));
  await start();
  await back();
  expect(load).toHaveBeenCalledTimes(2);
});

it('retries at once when a load fails that was pending when the connection returned', async () => {
  let end!: (isLoaded: boolean) => void;
  const first = new Promise<boolean>((resolve) => (end = resolve));
  load.mockReturnValueOnce(first);
  await start();
  await back();
  load.mockResolvedValue(true);
  await act(async () => end(false));
  expect(load).toHaveBeenCalledTimes(2);
});

it('`follow` can reload the store while the user is signed in, and stops on unmount', async () => {
  load.mockResolvedValue(true);
  const page = await start();
  await act(async () => reload());
  expect(load).toHaveBeenCalledTimes(2);
  await act(async () => auth.setState({ isAuthenticated: false }));
  await act(async () => reload());
  expect(load).toHaveBeenCalledTimes(2);
  expect(stop).not.toHaveBeenCalled();
  page.unmount();
  expect(stop).toHaveBeenCalledTimes(1);
});
