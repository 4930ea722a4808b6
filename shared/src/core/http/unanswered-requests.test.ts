import { expect, test, vi } from 'vitest';
import { betweenSessions, currentSession } from '../session/current-session';
import { STATE_UNKNOWN } from './read-before-action';
import {
  awaitEarlier,
  KEPT_MS,
  remainingWaitMs,
  unansweredRequests as requests,
} from './unanswered-requests';

const itemsOf = (parts: readonly { token: string; items: readonly string[] }[]) =>
  Object.fromEntries(parts.map(({ token, items }) => [token, items.join()]));

test('sends items again under their old token, and only new ones under a new token', () => {
  expect(itemsOf(requests.begin('checks', ['a', 'b'], { token: '1' }))).toEqual({ 1: 'a,b' });
  expect(itemsOf(requests.begin('checks', ['b', 'c'], { token: '2' }))).toEqual({ 1: 'b', 2: 'c' });
  expect(itemsOf(requests.begin('checks', ['c', 'a', 'b'], { token: '3' }))).toEqual({ 1: 'a,b', 2: 'c' });
  expect(itemsOf(requests.begin('others', ['a'], { token: '4' }))).toEqual({ 4: 'a' });
  requests.forgetItems('checks', ['a', 'c']);
  expect(itemsOf(requests.of('checks'))).toEqual({ 1: 'b' });
  expect(itemsOf(requests.of('others'))).toEqual({ 4: 'a' });
});

test('forgets a request after its time, and never waits longer than two minutes if the clock changes', () => {
  const [request] = requests.begin('batch', ['a'], { ms: 1000 });
  const other = requests.beginOne('batch', 'b', { ms: 1000 });
  requests.keep(other.token, 0, { ms: 7_200_000 });
  const start = Date.now();
  const now = vi.spyOn(Date, 'now').mockReturnValue(start - 3_600_000);
  expect(remainingWaitMs(request!, true)).toBe(120_000);
  for (const passed of [60_000, 3_600_000]) {
    now.mockReturnValue(start + passed);
    expect(requests.of('batch')).toMatchObject([{ items: ['b'] }]);
  }
  now.mockRestore();
});

test('another user of the device does not continue a request', () => {
  currentSession().userId = 'ida';
  const [own] = requests.begin('batch', ['a']);
  currentSession().userId = 'tom';
  expect(requests.begin('batch', ['a'])[0]?.token).not.toBe(own?.token);
  requests.forgetItems('batch', ['a']);
  currentSession().userId = 'ida';
  expect(requests.begin('batch', ['a'])[0]?.token).toBe(own?.token);
  // It may be his while it is unknown who is signed in.
  currentSession().userId = undefined;
  expect(requests.begin('batch', ['a'])[0]?.token).toBe(own?.token);
});

test('a record that one request has created is no result of the others of its kind', () => {
  requests.beginOne('tags', 'a', { known: ['1'] });
  // Its records are still being read.
  requests.beginOne('tags', 'b');
  requests.beginOne('groups', 'a', { known: ['1'] });
  requests.addKnown('tags', '2');
  expect(requests.of('tags').map(({ known }) => known)).toEqual([['1', '2'], undefined]);
  expect(requests.of('groups')).toMatchObject([{ known: ['1'] }]);
});

test('a request that an earlier version has stored is awaited until it expires, and again after it was repeated', () => {
  const stored = { scope: 'batch', items: ['a'], token: 'old', until: Date.now() + 20_000 };
  const unreadable = [{ items: null }, { known: 'b' }, { token: 1 }].map((field) => ({
    ...stored,
    ...field,
  }));
  localStorage.setItem('sw.requests.unanswered', JSON.stringify([...unreadable, stored]));
  const request = requests.beginOne('batch', 'a');
  expect(request).toMatchObject({ token: 'old', isRepeated: true });
  expect(remainingWaitMs(request, true)).toBeGreaterThan(19_000);
  expect(remainingWaitMs(request, true)).toBeLessThanOrEqual(20_000);
  requests.keep('old');
  expect(remainingWaitMs(requests.get('old')!, true)).toBeLessThanOrEqual(20_000);
  requests.keep('old', 0);
  expect(remainingWaitMs(requests.get('old')!, true)).toBe(0);
  // It is sent again.
  requests.keep('old', 60_000);
  expect(remainingWaitMs(requests.get('old')!, true)).toBeGreaterThan(59_000);
});

test('nothing is forgotten by what continues after the session has ended', async () => {
  const request = requests.beginOne('batch', 'b');
  await betweenSessions(async () => requests.forget(request.token));
  expect(requests.get(request.token)).toBeDefined();
  requests.forget(request.token);
  expect(requests.get(request.token)).toBeUndefined();
});

test('a costly request is not sent again if the connection has become silent, but it stays known', async () => {
  vi.useFakeTimers();
  const request = requests.beginOne('pay', 'a');
  const silentFrom = Date.now() + 100_000;
  const read = async () =>
    Date.now() < silentFrom ? { data: [], status: 200 } : new Promise<never>(() => undefined);
  const outcome = awaitEarlier(request, true, read, () => undefined);
  await vi.advanceTimersByTimeAsync(125_000);
  expect(await outcome).toEqual({ failure: STATE_UNKNOWN });
  expect(requests.of('pay')).toHaveLength(1);
});

const readOffline = async () => ({ error: 'offline', status: 500 });
test('the next press does not wait if another window has learnt the outcome while the state could not be read', async () => {
  vi.useFakeTimers();
  const request = requests.beginOne('pay', 'a', { ms: KEPT_MS });
  const outcome = awaitEarlier(request, true, readOffline, () => undefined);
  requests.forget(request.token);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await outcome).toEqual({ failure: STATE_UNKNOWN });
  expect(requests.of('pay').map((kept) => remainingWaitMs(kept, true))).toEqual([0]);
  // However late that press is, it must look for the result.
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(requests.of('pay')).toHaveLength(1);
});
