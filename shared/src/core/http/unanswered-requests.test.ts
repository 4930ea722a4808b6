import { beforeEach, expect, test, vi } from 'vitest';
import { lateMsOf, sendParts, unansweredRequests as requests } from './unanswered-requests';

beforeEach(() => localStorage.clear());
const itemsOf = (parts: readonly { token: string; items: readonly string[] }[]) =>
  Object.fromEntries(parts.map(({ token, items }) => [token, items.join()]));
const LOST = { error: 'lost', status: 504 };

test('sends items again under their old token, and only new ones under a new token', () => {
  expect(itemsOf(requests.begin('checks', ['a', 'b'], { token: '1' }))).toEqual({ 1: 'a,b' });
  expect(itemsOf(requests.begin('checks', ['b', 'c'], { token: '2' }))).toEqual({ 1: 'b', 2: 'c' });
  expect(itemsOf(requests.begin('checks', ['c', 'a', 'b'], { token: '3' }))).toEqual({ 1: 'a,b', 2: 'c' });
  expect(itemsOf(requests.begin('others', ['a'], { token: '4' }))).toEqual({ 4: 'a' });
});

test.each([
  ['a lost response', LOST, ['1', '2']],
  [
    'too many requests, which says nothing about earlier attempts',
    { error: 'busy', status: 429 },
    ['1', '2'],
  ],
  ['a refusal', { error: 'no points', status: 402 }, ['1']],
])('after %s, the user can repeat all parts', async (_, failure, kept) => {
  requests.begin('checks', ['a'], { token: '1' });
  const parts = requests.begin('checks', ['a', 'b'], { token: '2' });
  const answers = [{ data: 'done', status: 200 }, failure];
  expect(await sendParts(parts, async () => answers.shift() ?? LOST)).toEqual(failure);
  expect(requests.of('checks').map(({ token }) => token)).toEqual(kept);
  await sendParts(requests.begin('checks', ['a', 'b']), async () => ({ data: 'done', status: 200 }));
  expect(requests.of('checks')).toEqual([]);
});

test('forgets a request after its time, and never waits longer than 30 s if the clock changes', () => {
  const [request] = requests.begin('batch', ['a'], { ms: 1000 });
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 3_600_000);
  expect(lateMsOf(request!)).toBe(30_000);
  now.mockReturnValue(Date.now() + 7_200_000);
  expect(requests.of('batch')).toEqual([]);
  now.mockRestore();
});
