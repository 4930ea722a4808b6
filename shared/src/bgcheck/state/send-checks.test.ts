import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { SECOND } from '../../../../service/core/clock';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { sendPart } from './send-checks';

const service = testService({ as: 'complete' });

test('reports no failure while the service may still create the task after a 504', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.spyOn(console, 'error').mockReturnValue();
  const end504s = service.faults.add({ path: '/background-check/tasks', method: 'POST', status: 504 });
  setTimeout(end504s, 25 * SECOND);
  const companies = [{ company_name: 'Alpha GmbH' }];
  const request = unansweredRequests.beginOne('checks', 'Alpha GmbH');
  const settled = vi.fn<(response: unknown) => void>();
  void sendPart({ kind: 'typed', companies, likelyHeadings: [] }, request, '').then(settled);
  while (!settled.mock.lastCall) await vi.advanceTimersByTimeAsync(SECOND);
  expect(settled.mock.lastCall[0]).toMatchObject({ data: { started: companies } });
});

test('companies count as started although the service spells their names differently', async () => {
  const companies = [{ company_name: 'alpha gmbh' }];
  const items = [{ company_name: 'Alpha GmbH' }];
  service.faults.add({ path: '/background-check/tasks', body: { data: { task: { id: 1 }, items } } });
  const request = unansweredRequests.beginOne('checks', 'alpha gmbh');
  expect(await sendPart({ kind: 'typed', companies, likelyHeadings: [] }, request, '')).toMatchObject({
    data: { started: companies },
  });
  // They can be checked again.
  expect(unansweredRequests.of('checks')).toEqual([]);
});
