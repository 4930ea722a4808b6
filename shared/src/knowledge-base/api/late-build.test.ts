/*
 * Checks that starting a build or rebuild reports what really happened when the response is late
 * or lost. The client compares the latest task before and after the request, so the faults hit the
 * status reading, the POST or both.
 */
import { expect, test, vi } from 'vitest';
import { failRequests } from '@/testing/simulation/failing-requests';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { buildKnowledgeBase, rebuildKnowledgeBase } from './client';

const service = testService({ as: 'complete', clock: realClock() });

test('a build that the service starts ten seconds after a 504 counts as started', async () => {
  vi.useFakeTimers();
  const requests = failRequests((method) => method === 'POST');
  requests.failNext('doneAfter504');
  // Not awaited yet: the promise settles only after the fake timers have moved past the ten
  // seconds.
  const building = buildKnowledgeBase('landeng.example');
  await vi.advanceTimersByTimeAsync(15_000);
  requests.stop();
  expect(await building).toMatchObject({ success: true });
});

test.each([
  { reading: 'fails once', times: 1, sent: 1, isStarted: true },
  { reading: 'keeps failing', times: 9, sent: 0, isStarted: false },
])('when the reading before a rebuild $reading, a lost response tells the truth', async (row) => {
  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ path: '/kb/status', offline: true, times: row.times });
  service.faults.add({ path: '/kb/rebuild', method: 'POST', afterwards: true, offline: true, times: 1 });
  expect(await rebuildKnowledgeBase('landeng.example')).toMatchObject({ success: row.isStarted });
  // If the status can't be read beforehand, a new task could not be told from an old one, so
  // nothing is sent.
  expect(service.sent('POST /kb/rebuild')).toHaveLength(row.sent);
});
