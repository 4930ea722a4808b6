import { expect, test, vi } from 'vitest';
import { failRequests } from '@/testing/simulation/failing-requests';
import { agents } from '../../../../service/agents/seed';
import { realClock } from '../../../../service/core/clock';
import { testService } from '../../../../service/testing';
import { buildDefaultCreateRequest } from '../model/agent-form';
import { createOnce } from './create-once';

const service = testService({ as: 'complete', clock: realClock() });

test('an agent that the service creates ten seconds after a 504 is not created again', async () => {
  vi.useFakeTimers();
  const requests = failRequests((method) => method === 'POST');
  const request = { ...buildDefaultCreateRequest(), name: '波兰买家' };
  requests.failNext('doneAfter504');
  const creating = createOnce(request, 'u-complete', 'form');
  await vi.advanceTimersByTimeAsync(15_000);
  requests.stop();
  expect(await creating).toMatchObject({ data: { isNew: true, agent: { name: '波兰买家' } } });
  expect(service.world.get(agents).filter(({ name }) => name === '波兰买家')).toHaveLength(1);
});

test('an agent is not created again after a restart while the first request can still be carried out', async () => {
  vi.useFakeTimers();
  const requests = failRequests((method) => method === 'POST');
  const request = { ...buildDefaultCreateRequest(), name: '波兰买家' };
  requests.failNext('doneAfter504');
  void createOnce(request, 'u-complete', 'form');
  await vi.advanceTimersByTimeAsync(2000);
  const afterRestart = createOnce(request, 'u-complete', 'form');
  await vi.advanceTimersByTimeAsync(15_000);
  requests.stop();
  expect(await afterRestart).toMatchObject({ data: { isNew: false, agent: { name: '波兰买家' } } });
  expect(service.world.get(agents).filter(({ name }) => name === '波兰买家')).toHaveLength(1);
});
