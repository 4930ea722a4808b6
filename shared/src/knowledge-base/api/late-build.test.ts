import { afterEach, expect, test, vi } from 'vitest';
import { failRequests } from '@/testing/simulation/failing-requests';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { buildKnowledgeBase } from './client';

testService({ as: 'complete', clock: realClock() });
afterEach(() => void vi.useRealTimers());

test('a build that the service starts ten seconds after a 504 counts as started', async () => {
  vi.useFakeTimers();
  const requests = failRequests((method) => method === 'POST');
  requests.choose('late');
  const building = buildKnowledgeBase('landeng.example');
  await vi.advanceTimersByTimeAsync(15_000);
  requests.stop();
  expect(await building).toMatchObject({ success: true });
});
