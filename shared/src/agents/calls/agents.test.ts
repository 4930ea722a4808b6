import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { getAgentSchedule, updateAgentSchedule } from './agents';

const service = testService({ as: 'complete' });

test('a timetable that was stored counts as stored although the answer was lost', async () => {
  const stored = await getAgentSchedule(7);
  if (stored.error !== undefined) throw new Error(stored.error);
  const change = { ...stored.data, schedule_cron: '30 8 * * 1,3', enabled: false };
  service.faults.add({ path: '/agents/7/schedule', method: 'PUT', offline: true, times: 1 });
  expect(await updateAgentSchedule(7, change)).toHaveProperty('error');
  service.faults.add({ path: '/agents/7/schedule', method: 'PUT', cutAfter: 0 });
  expect(await updateAgentSchedule(7, change)).toMatchObject({ data: change, status: 200 });
});
