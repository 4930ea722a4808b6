import { expect, test } from 'vitest';
import { frozenClock } from '../../../../service/core/clock';
import { packageOf } from '../../../../service/credit/packages';
import { grantMembership } from '../../../../service/credit/purchase';
import { testService } from '../../../../service/testing';
import { getAgentResults, getAgentRuns, getAgentWorkspaceSummary } from '../calls/runs';
import { agentStore, press } from '../testing/agent-store';

const service = testService({ as: 'complete', clock: frozenClock({ hold: true }) });

test('a first run opens one chat however often it is asked for, and follows the agent about contacts', async () => {
  const now = await agentStore();
  const ids = await press(() => Promise.all([now().runAgentHeadless(8), now().runAgentHeadless(8)]));
  const [chat] = ids;
  expect(chat).toBeTypeOf('number');
  expect(ids[1]).toBe(chat);
  expect(await press(() => now().runAgentHeadless(8))).toBe(chat);
  expect(service.sent('POST /chats')).toHaveLength(1);
  await expect
    // What streams answers is fetched with the first run.
    .poll(() => service.sent(`POST /chats/${chat}/messages`), { timeout: 10_000 })
    .toMatchObject([
      { message: '按当前配置先找一批客户', is_hunter_enabled: false, execution_source: 'agent_manual' },
    ]);
});

test.each([
  { contactsChoice: 'hunter', finds: true },
  { contactsChoice: 'self', finds: false },
] as const)(
  'a run looks for what was asked and paid for: $contactsChoice',
  async ({ contactsChoice, finds }) => {
    const now = await agentStore();
    const chat = await press(() => now().runAgentHeadless(7, { leadCount: 10, contactsChoice }));
    expect(chat).toBe(103);
    await expect
      .poll(() => service.sent('POST /chats/103/messages'))
      .toMatchObject([
        {
          message: '按当前配置先找一批客户（本次找 10 家）',
          is_hunter_enabled: finds,
          contacts_choice: contactsChoice,
        },
      ]);
    service.clock.advance(120_000);
    expect((await getAgentResults(7)).data).toMatchObject({ total: 10 });
    expect((await getAgentRuns(7)).data).toMatchObject({ total: 3 });
    expect((await getAgentWorkspaceSummary(7)).data).toMatchObject({
      is_running: false,
      target_lead_count: 10,
    });
  },
);

test('a run that another window has begun is neither ended nor paid for again', async () => {
  const now = await agentStore();
  service.faults.add({ path: '/chats/103/stream-status', body: { data: { active: true } } });
  expect(await press(() => now().runAgentHeadless(7))).toBe(103);
  expect(service.sent('POST /chats/103/messages')).toEqual([]);
});

test.each([{ status: 503 }, { body: { data: null } }])(
  'no run begins while it is unknown whether another device has started one: %o',
  async (fault) => {
    const now = await agentStore();
    const heal = service.faults.add({ path: '/chats/103/stream-status', ...fault });
    expect(await press(() => now().runAgentHeadless(7))).toBeNull();
    expect(service.sent('POST /chats/103/messages')).toEqual([]);
    heal();
    expect(await press(() => now().runAgentHeadless(7))).toBe(103);
    await expect.poll(() => service.sent('POST /chats/103/messages')).toHaveLength(1);
  },
);

test('nothing runs without a chat or for an agent that nobody knows', async () => {
  const now = await agentStore();
  service.faults.add({ path: '/chats', method: 'POST', status: 500, times: 1 });
  expect(await press(() => now().runAgentHeadless(8))).toBeNull();
  expect(await press(() => now().runAgentHeadless(999))).toBeNull();
});

test('a new conversation with an agent becomes the chat in which it runs', async () => {
  const now = await agentStore();
  await press(() => now().refreshAgents());
  await press(() => now().startNewConversation(8));
  expect(service.sent('POST /chats')).toEqual([{ agent_id: 8, name: '北美户外渠道' }]);
  expect(now().agents.find(({ id }) => id === 8)?.schedule_chat_id).toBeTypeOf('number');
});

test('whoever has renewed an ended membership on the phone can search at once', async () => {
  service.signIn('expired');
  const now = await agentStore();
  const [agent] = await press(() => now().refreshAgents());
  const run = () => press(() => now().runAgentHeadless(agent!.id));
  expect(await run()).toBeNull();
  grantMembership(service.world, 'u-expired', packageOf('basic_monthly')!);
  expect(await run()).toBeTypeOf('number');
});
