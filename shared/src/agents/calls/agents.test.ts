import { expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { toUserMessage } from '@/core/errors';
import { deleteAgent, getAgentSchedule, listAgents, updateAgent, updateAgentSchedule } from './agents';

const service = testService({ as: 'complete' });

test('reports a stored schedule as saved although the response was lost', async () => {
  const stored = await getAgentSchedule(7);
  if (stored.error !== undefined) throw new Error(stored.error);
  const change = { ...stored.data, schedule_cron: '30 8 * * 1,3', enabled: false };
  service.faults.add({ path: '/agents/7/schedule', method: 'PUT', offline: true, times: 2 });
  expect(await updateAgentSchedule(7, change)).toHaveProperty('error');
  service.faults.add({ path: '/agents/7/schedule', method: 'PUT', cutAfter: 0 });
  expect(await updateAgentSchedule(7, change)).toMatchObject({ data: change, status: 200 });
});

test('loads an agent that never had a schedule', async () => {
  const schedule = { schedule_cron: null, enabled: false, notification: null };
  service.faults.add({ path: '/agents/7/schedule', body: { data: schedule } });
  expect(await getAgentSchedule(7)).toMatchObject({ data: { schedule_cron: '', enabled: false } });
});

test('lists an agent without a name or with an incomplete configuration', async () => {
  const email_style = { enabled: true, tone_notes: null, max_words: 120 };
  const schedule = { pool_capacity: null, timezone: 8, email_account_id: '5' };
  const email = { email_designer: { steps: [null, { title: '首封', notes: 2026 }] } };
  const slots = { icp: null, run: 'x', schedule, email_style, email };
  service.faults.add({ path: '/agents', body: { data: [null, { id: 3, name: null, prompt_slots: slots }] } });
  // A null capacity is a valid choice; a null text only means that it is missing.
  const read = {
    schedule: { pool_capacity: null, timezone: '8', email_account_id: 5 },
    email_style: { enabled: true, max_words: 120 },
    email: { email_designer: { steps: [{ title: '首封', notes: '2026' }] } },
  };
  const data = { items: [{ id: 3, name: '', prompt_slots: read }], poolTier: null };
  expect(await listAgents()).toEqual({ data, status: 200 });
});

test.each([
  { details: ' 名称已被占用 ', error: 'Conflict' },
  { error: { code: 62_001, description: '名称已被占用' } },
])('shows why the service refused a request: %j', async (body) => {
  service.faults.add({ path: '/agents/7', status: 400, body });
  for (const response of [await updateAgent(7, { name: 'x' }), await deleteAgent(7)])
    expect(toUserMessage(response).message).toBe('名称已被占用');
});
