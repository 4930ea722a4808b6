import { expect, test, vi } from 'vitest';
import { betweenSessions } from '@/core/session/current-session';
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
  // Creating needs the list, which is read again.
  service.faults.add({ path: '/agents', method: 'GET', status: 503, times: 1 });
  requests.failNext('doneAfter504');
  const creating = createOnce(request, 'u-complete', 'form');
  await vi.advanceTimersByTimeAsync(15_000);
  requests.stop();
  expect(await creating).toMatchObject({ data: { isNew: true, agent: { name: '波兰买家' } } });
  expect(service.world.get(agents).filter(({ name }) => name === '波兰买家')).toHaveLength(1);
});

async function signOutAndIn() {
  const signedOut = betweenSessions(async () => undefined);
  await vi.advanceTimersByTimeAsync(1);
  await signedOut;
  service.signIn('complete');
}
test.each([
  ['a restart', async () => undefined],
  ['signing out and in', signOutAndIn],
])(
  'an agent is not created again after %s while the first request can still be carried out',
  async (_, leave) => {
    vi.useFakeTimers();
    const request = { ...buildDefaultCreateRequest(), name: '波兰买家' };
    const carryOut = service.hold('POST /agents');
    void createOnce(request, 'u-complete', 'form');
    await vi.advanceTimersByTimeAsync(2000);
    await leave();
    const afterRestart = createOnce(request, 'u-complete', 'form');
    await vi.advanceTimersByTimeAsync(100_000);
    carryOut();
    await vi.advanceTimersByTimeAsync(15_000);
    expect(await afterRestart).toMatchObject({ data: { isNew: false, agent: { name: '波兰买家' } } });
    expect(service.world.get(agents).filter(({ name }) => name === '波兰买家')).toHaveLength(1);
  },
);

test('when two windows have waited for the same lost request, only one sends it again', async () => {
  vi.useFakeTimers();
  const request = { ...buildDefaultCreateRequest(), name: '波兰买家' };
  service.faults.add({ path: '/agents', method: 'POST', slow: 3_600_000, times: 1 });
  service.faults.add({ path: '/agents', method: 'POST', slow: 1500 });
  void createOnce(request, 'u-complete', 'form');
  await vi.advanceTimersByTimeAsync(10_000);
  const windows = [1, 2].map(() => createOnce(request, 'u-complete', 'form'));
  await vi.advanceTimersByTimeAsync(130_000);
  const responses = await Promise.all(windows);
  expect(responses.map(({ data }) => (data as { isNew: boolean }).isNew)).toEqual([true, false]);
  expect(service.world.get(agents).filter(({ name }) => name === '波兰买家')).toHaveLength(1);
});
