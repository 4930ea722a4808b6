import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ChatContext } from '@/conversation/chat-context';
import { useChatContext } from '@/conversation/chat-store';
import { isUnsent } from '@/conversation/messages/unsent-messages';
import { isBusyState } from '@/conversation/stream-state';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useAuthContext } from '@/core/auth';
import { Toast } from '@/platform/toast';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { ACCOUNTS } from '../../../../service/account/seed';
import { agentRuns, newRun } from '../../../../service/agents/run-records';
import { agents } from '../../../../service/agents/seed';
import { requestAs } from '../../../../service/ask';
import { frozenClock } from '../../../../service/core/clock';
import { packageOf } from '../../../../service/credit/packages';
import { grantMembership } from '../../../../service/credit/purchase';
import { testService } from '../../../../service/testing';
import { deleteChat } from '@/navigation/api';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getAgentResults, getAgentRuns, getAgentWorkspaceSummary } from '../calls/runs';
import { chatOfAgent, STILL_ANSWERING } from '../model/run-chat';
import { useAgentContext } from '../store';
import { renderAgentStore, runAction } from '../testing/agent-store';

const service = testService({ as: 'complete', clock: frozenClock({ hold: true }) });
// Agent 7 has run twice, in chat 103. Agent 8 has neither runs nor a chat.

test('concurrent first runs create one chat; the run uses the contact setting of the agent', async () => {
  const current = await renderAgentStore();
  const ids = await runAction(() =>
    Promise.all([current().runAgentHeadless(8), current().runAgentHeadless(8)]),
  );
  const [chat] = ids;
  expect(chat).toBeTypeOf('number');
  expect(ids[1]).toBe(chat);
  expect(await runAction(() => current().runAgentHeadless(8))).toBe(chat);
  expect(service.sent('POST /chats')).toHaveLength(1);
  expect(service.sent('PUT /agents/8')).toEqual([]);
  await expect
    // The first run loads the code for streaming.
    .poll(() => service.sent(`POST /chats/${chat}/messages`))
    .toMatchObject([
      { message: '按当前配置先找一批客户', is_hunter_enabled: false, execution_source: 'agent_manual' },
    ]);
});

test.each([
  { contactsChoice: 'hunter', finds: true },
  { contactsChoice: 'self', finds: false },
] as const)(
  'a run uses the chosen number of companies and contact search: $contactsChoice',
  async ({ contactsChoice, finds }) => {
    // Otherwise its daily search could start during the test.
    service.world.get(agents).find(({ id }) => id === 7)!.schedule_enabled = false;
    const current = await renderAgentStore();
    const chat = await runAction(() => current().runAgentHeadless(7, { leadCount: 10, contactsChoice }));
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

test.each([
  ['a run from another window is active', true, '该客群正在找客，没有重复开始'],
  ['the chat answers a question', false, STILL_ANSWERING],
])('does not start a second run while %s', async (_, isRun, notice) => {
  const { user_id } = ACCOUNTS.complete;
  if (isRun) service.world.get(agentRuns).push(newRun(900, { id: 7, user_id }, 103, service.world.time()));
  const current = await renderAgentStore();
  service.faults.add({ path: '/chats/103/stream-status', body: { data: { active: true } } });
  expect(await runAction(() => current().runAgentHeadless(7, { leadCount: 10 }))).toBe(103);
  expect(service.sent('POST /chats/103/messages')).toEqual([]);
  expect(service.sent('PUT /agents/7')).toEqual([]);
  expect(Toast.getState().message?.text1).toBe(notice);
});

test.each([{ status: 503 }, { body: { data: null } }])(
  'starts no run while it is unknown whether another device has started one: %o',
  async (fault) => {
    const current = await renderAgentStore();
    const heal = service.faults.add({ path: '/chats/103/stream-status', ...fault });
    expect(await runAction(() => current().runAgentHeadless(7))).toBeNull();
    expect(service.sent('POST /chats/103/messages')).toEqual([]);
    expect(Toast.getState().message?.type).toBe('error');
    heal();
    expect(await runAction(() => current().runAgentHeadless(7))).toBe(103);
    await expect.poll(() => service.sent('POST /chats/103/messages')).toHaveLength(1);
  },
);

/** Opens the client with the chat of agent 7. */
async function openClient() {
  const { result, unmount } = renderHook(
    () => ({
      run: useAgentContext((state) => state.runAgentHeadless),
      chat: ChatContext.useStoreApi().getState(),
      isSignedIn: useAuthContext((state) => state.isAuthenticated),
    }),
    { wrapper: ClientStores },
  );
  await waitFor(() => expect(result.current.isSignedIn).toBe(true));
  const { run, chat } = result.current;
  const unsent = () => chat.getMessagesFromMemory(103).filter(isUnsent);
  return { run: () => runAction(() => run(7)), chat, unsent, unmount };
}
test('a run that was refused is sent again as the same message after a restart; other unsent messages stay', async () => {
  const typed = { id: 'typed', type: 'USER', message: '先别找经销商', failed: true } as const;
  const first = await openClient();
  await runAction(() => first.chat.getMessages(103));
  act(() => first.chat.setMessages(103, (messages) => [...messages, typed]));
  service.faults.add({ path: '/chats/103/messages', method: 'POST', status: 403, times: 1 });
  await first.run();
  await waitFor(() => expect(first.unsent()).toMatchObject([typed, { failed: true }]));
  first.unmount();

  const second = await openClient();
  await second.run();
  await waitFor(() => expect(second.unsent()).toMatchObject([typed]));
  const sent = service.requests.filter(
    ({ method, query }) => method === 'POST' && query.includes('check=false'),
  );
  expect(sent).toHaveLength(2);
  expect(sent[1]?.query).toBe(sent[0]?.query);
});

const RUN = '按当前配置先找一批客户';
test('a later run is another message; one whose message has arrived after all is not sent again', async () => {
  const { run, chat, unsent } = await openClient();
  const sent = () => service.sent('POST /chats/103/messages');
  for (const count of [1, 2]) {
    await run();
    await waitFor(() => expect(sent()).toHaveLength(count));
    service.clock.advance(120_000);
    await waitFor(() => expect(isBusyState(chat.getSSEStreamState(103))).toBe(false));
  }
  const asked = () => chat.getMessagesFromMemory(103).filter(({ message }) => message === RUN);
  const { length } = asked();
  const lost = { id: 'lost', type: 'USER', message: RUN, failed: true } as const;
  act(() =>
    chat.setMessages(103, (messages) => [...messages, { ...lost, created_at: new Date().toISOString() }]),
  );
  await requestAs(service, 'complete')('POST', '/chats/103/messages', { message: RUN });
  service.clock.advance(120_000);
  await run();
  expect(unsent()).toEqual([]);
  expect(asked()).toHaveLength(length + 1);
  expect(sent()).toHaveLength(3);
});

test('does not start a run without a chat or for an unknown agent', async () => {
  const current = await renderAgentStore();
  service.faults.add({ path: '/chats', method: 'POST', status: 500, times: 1 });
  expect(await runAction(() => current().runAgentHeadless(8))).toBeNull();
  expect(service.requests.filter(({ path }) => path.endsWith('/stream-status'))).toEqual([]);
  expect(await runAction(() => current().runAgentHeadless(999))).toBeNull();
  expect(Toast.getState().message?.text1).toBe('未找到对应获客任务');
});

test('runs an agent on the chat screen in its own chat or in a new one, and only opens one that is running', async () => {
  startRouter('/agent');
  const { result } = renderHook(
    () => ({
      agents: useAgentContext(),
      takePrompt: useChatContext((state) => state.consumePendingComposerIntent),
      openChat: useNavigationContext((state) => state.selectedConversation),
    }),
    { wrapper: ClientStores },
  );
  await waitFor(() => expect(result.current.agents.agents).toHaveLength(3));
  const run = async (id: number) => {
    await runAction(() => result.current.agents.runAgentImmediately(id));
    return result.current.takePrompt();
  };
  const prompt = { presetChatInput: '按当前配置先找一批客户', autoSend: true };
  expect(await run(7)).toMatchObject({ ...prompt, targetConversationId: 103 });
  expect(window.location.hash).toBe('#/chat');
  expect(await run(8)).toMatchObject({
    ...prompt,
    forceNewChat: true,
    agentId: 8,
    agentName: '北美户外渠道',
  });
  await runAction(() => result.current.agents.runAgentHeadless(7));
  expect(await run(7)).toBeNull();
  expect(result.current.openChat).toMatchObject({ id: 103 });
  await runAction(() => result.current.agents.openAgentConversation(999));
  expect(Toast.getState().message?.text1).toBe('未找到对应会话');
  service.faults.add({ path: '/chats', status: 403, times: 1 });
  await runAction(() => result.current.agents.openAgentConversation(999));
  expect(Toast.getState().message?.type).toBe('error');
  expect(result.current.openChat).toMatchObject({ id: 103 });
  startRouter('/agent');
  service.faults.add({ path: '/chats', method: 'POST', status: 500, times: 1 });
  await runAction(() => result.current.agents.startNewConversation(8));
  expect(window.location.hash).toBe('#/agent');
  await runAction(() => result.current.agents.startNewConversation(8));
  expect(window.location.hash).toMatch(/^#\/chat/);
  expect(result.current.openChat).toMatchObject({ agent_id: 8 });
});

test('a new conversation with an agent becomes the chat of its runs, until it is deleted', async () => {
  const current = await renderAgentStore();
  await runAction(() => current().refreshAgents());
  await runAction(() => current().startNewConversation(7));
  expect(service.sent('POST /chats')).toEqual([{ agent_id: 7, name: '欧洲灯具买家' }]);
  const chat = chatOfAgent(current().agents.find(({ id }) => id === 7)!);
  expect(chat).toBeTypeOf('number');
  expect(chat).not.toBe(103);

  await deleteChat(chat!);
  act(() => emitCrossPlatformEvent('chat:deleted', { chatId: chat! }));
  await waitFor(() => expect(chatOfAgent(current().agents.find(({ id }) => id === 7)!)).toBeNull());
  const next = await runAction(() => current().runAgentHeadless(7));
  expect(service.sent('POST /chats')).toHaveLength(2);
  expect([null, chat]).not.toContain(next);
});

test('can run immediately after an expired membership was renewed on another device', async () => {
  service.signIn('expired');
  const current = await renderAgentStore();
  const [agent] = await runAction(() => current().refreshAgents());
  const run = () => runAction(() => current().runAgentHeadless(agent!.id, { leadCount: 10 }));
  expect(await run()).toBeNull();
  expect(Toast.getState().message?.text1).toBe('会员已过期，请开通会员后继续使用');
  expect(service.sent(`PUT /agents/${agent!.id}`)).toEqual([]);
  await runAction(() => current().startNewConversation(agent!.id));
  expect(service.sent('POST /chats')).toEqual([]);
  grantMembership(service.world, 'u-expired', packageOf('basic_monthly')!);
  Toast.hide();
  expect(await run()).toBeTypeOf('number');
  expect(Toast.getState().visible).toBe(false);
});
