import { expect, it } from 'vitest';
import type { ApiResult } from '@/core/http';
import { createStoreReading, type ReadingStatus } from './store-reading';

const settle = () => new Promise<void>((resolve) => setTimeout(resolve));

/** A store with a list of names, whose responses the test controls. */
function openStore() {
  const requests: {
    query: string;
    answer: (...names: string[]) => Promise<void>;
    fail: () => Promise<void>;
  }[] = [];
  const store = { names: [] as string[], status: undefined as ReadingStatus | undefined };
  const reading = createStoreReading<string[], string>({
    read: (query) =>
      new Promise<ApiResult<string[]>>((resolve) =>
        requests.push({
          query,
          answer: (...data) => (resolve({ data, status: 200 }), settle()),
          fail: () => (resolve({ error: '服务繁忙', status: 503 }), settle()),
        }),
      ),
    outdatedByChangeOf: () => store.names,
    show: (status, answer) => Object.assign(store, { status }, answer && { names: answer.data }),
  });
  return { store, requests, reading };
}

it('reads again what was changed during a request', async () => {
  const { store, requests, reading } = openStore();
  const done = reading.load('a');
  store.names = ['new'];
  await requests[0]!.answer('old');
  expect(store).toEqual({ names: ['new'], status: { isLoading: true, failure: null, isCurrent: false } });
  await requests[1]!.answer('old', 'new');
  expect(await done).toMatchObject({ data: ['old', 'new'] });
  expect(store.status).toEqual({ isLoading: false, failure: null, isCurrent: true });

  // A refresh after a change does not wait for the outdated answer.
  void reading.refresh();
  store.names = ['newest'];
  void reading.refresh();
  await requests[3]!.answer('newest', 'old');
  await requests[2]!.answer('old');
  expect(store.names).toEqual(['newest', 'old']);
  expect(requests).toHaveLength(4);
});

it('marks data of another query until its own arrives, also after a failure', async () => {
  const { store, requests, reading } = openStore();
  void reading.load('a');
  await requests[0]!.answer('of a');
  const ofB = reading.load('b');
  const ofC = reading.load('c');
  await requests[1]!.answer('of b');
  expect(store).toEqual({ names: ['of a'], status: { isLoading: true, failure: null, isCurrent: false } });
  await requests[2]!.fail();
  expect(store).toMatchObject({ names: ['of a'], status: { isLoading: false, isCurrent: false } });
  expect([await ofB, await ofC]).toMatchObject([{ status: 503 }, { status: 503 }]);
  expect(store.status?.failure).toMatchObject({ status: 503 });
  void reading.refresh();
  expect(requests[3]!.query).toBe('c');
  await requests[3]!.answer('of c');
  expect(store).toEqual({ names: ['of c'], status: { isLoading: false, failure: null, isCurrent: true } });
});

it('refreshes unnoticed and once for all callers, and takes over the load that it replaces', async () => {
  const { store, requests, reading } = openStore();
  void reading.load('a');
  const refreshed = [reading.refresh(), reading.refresh()];
  await requests[0]!.answer('first');
  expect(store).toMatchObject({ names: ['first'], status: { isLoading: false } });
  await requests[1]!.fail();
  expect(await Promise.all(refreshed)).toMatchObject([{ status: 503 }, { status: 503 }]);
  expect(store.status?.failure).toBeNull();
  expect(requests).toHaveLength(2);

  const polled = [reading.poll(), reading.poll()];
  await requests[2]!.answer('polled');
  expect(await Promise.all(polled)).toMatchObject([{ data: ['polled'] }, { data: ['polled'] }]);
  expect(requests).toHaveLength(3);

  void reading.load('a');
  store.names = ['changed'];
  void reading.refresh();
  await requests[4]!.fail();
  expect(store.status).toMatchObject({ isLoading: false, failure: { status: 503 } });
});

it('ignores what is pending once it is stopped', async () => {
  const { store, requests, reading } = openStore();
  const answers = [reading.load('a'), reading.refresh()];
  reading.stop();
  await requests[0]!.answer('too late');
  expect(await Promise.all(answers)).toMatchObject([{ status: 499 }, { status: 499 }]);
  expect(store).toMatchObject({ names: [], status: { isLoading: false, failure: null } });
  expect(requests).toHaveLength(1);
});

it('keeps showing a failure during automatic attempts', async () => {
  const { store, requests, reading } = openStore();
  void reading.loadAutomatically('a');
  expect(store.status).toMatchObject({ isLoading: true });
  await requests[0]!.fail();
  void reading.loadAutomatically('a');
  expect(store.status).toMatchObject({ isLoading: false, failure: { status: 503 } });
  await requests[1]!.answer('new');
  expect(store).toMatchObject({ names: ['new'], status: { failure: null, isCurrent: true } });
});
