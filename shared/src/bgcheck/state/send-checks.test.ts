import { expect, test, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { SECOND } from '../../../../service/core/clock';
import { unansweredRequests } from '@/core/http/unanswered-requests';
import { sendPart } from './send-checks';

const service = testService({ as: 'complete' });

test('reports no failure while the service may still create the task after a 504', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.spyOn(console, 'error').mockReturnValue();
  service.faults.add({ path: '/background-check/tasks', method: 'POST', status: 504, times: 9 });
  const companies = [{ company_name: 'Alpha GmbH' }];
  const request = unansweredRequests.beginOne('checks', 'Alpha GmbH');
  const settled = vi.fn<(response: unknown) => void>();
  void sendPart({ kind: 'typed', companies, likelyHeadings: [] }, request, '').then(settled);
  while (!settled.mock.lastCall) await vi.advanceTimersByTimeAsync(SECOND);
  expect(settled.mock.lastCall[0]).toMatchObject({ data: { started: companies } });
});
