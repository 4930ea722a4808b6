import { waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Toast } from '@/platform/toast';
import { accounts, ACCOUNTS } from '../../../../service/account/seed';
import { agents } from '../../../../service/agents/seed';
import { testService } from '../../../../service/testing';
import { createAgent } from '../calls/agents';
import { audienceRequest } from '../model/audience-request';
import { ACQUISITION_AGENT } from '../model/record';
import { renderAgentStore, runAction } from '../testing/agent-store';

const service = testService({ as: 'complete' });
const input = {
  name: '北欧露营',
  product: '露营灯',
  countries: ['挪威'],
  companyTypes: ['进口商'],
  extraDescription: '',
  priorityRules: { p1: '', p2: '' },
  targetTitles: [],
};

test('creates an example for a user without agents, unless the knowledge base cannot be read', async () => {
  service.world.set(agents, []);
  const current = await renderAgentStore();
  service.faults.add({ path: '/kb/*', status: 500, times: 1 });
  expect(await runAction(() => current().refreshAgents())).toEqual([]);
  expect(current().isAutoCreatingAgent).toBe(false);
  expect(service.sent('POST /agents/acquisition-demo')).toEqual([]);
  for (const _ of [1, 2])
    expect(await runAction(() => current().refreshAgents())).toMatchObject([{ name: '示例：寻找海外买家' }]);
  expect(service.sent('POST /agents/acquisition-demo')).toHaveLength(1);
  service.faults.add({ path: '/agents', status: 500, times: 1 });
  expect(await runAction(() => current().refreshAgents())).toHaveLength(1);
  expect(Toast.getState().message?.type).toBe('error');
});

test("finds a colleague's agent for an administrator, although the list hides it", async () => {
  const account = service.world.get(accounts).find(({ user_id }) => user_id === ACCOUNTS.complete.user_id)!;
  Object.assign(account, { org_id: 501, org_status: 'active', org_role: 'super_admin' });
  const colleagues = { ...service.world.get(agents)[0]!, id: 900, user_id: ACCOUNTS.quota.user_id };
  service.world.get(agents).push(colleagues);
  const current = await renderAgentStore();
  const found = await runAction(() => current().refreshAgents());
  expect(found.map(({ id }) => id)).toContain(900);
  // Outreach assistants have their own list.
  expect(new Set(found.map(({ agent_type }) => agent_type))).toEqual(new Set([ACQUISITION_AGENT]));
  expect(current().agents.map(({ id }) => id)).not.toContain(900);
});

test('after a failed creation, only the same form finds the audience that the service has created', async () => {
  const current = await renderAgentStore();
  const create = (form: string) => runAction(() => current().createAudience(input, form));
  service.faults.add({ path: '/agents', method: 'POST', offline: true, times: 1 });
  expect(await create('first')).toBeNull();
  expect(Toast.getState().message?.type).toBe('error');
  const late = await createAgent(audienceRequest(input));
  const finishCreating = service.hold('POST /agents');
  const creating = create('second');
  // Meanwhile no screen offers to create another.
  await waitFor(() => expect(current().isCreating).toBe(true));
  finishCreating();
  expect(await creating).toMatchObject({ isNew: true });
  expect(current().isCreating).toBe(false);
  expect(await create('first')).toEqual({ id: late.error === undefined && late.data.id, isNew: false });
});

test('a copied agent is listed first; a refused copy is reported', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().refreshAgents());
  const before = current().agents;
  service.faults.add({ path: '/agents/7/copy', status: 400, error: '数量已达上限', times: 1 });
  await runAction(() => current().copyAgent(7));
  expect(Toast.getState().message).toMatchObject({ type: 'error', text1: '数量已达上限' });
  expect(current().agents).toEqual(before);
  await runAction(() => current().copyAgent(7));
  expect(current().agents.slice(1)).toEqual(before);
});
