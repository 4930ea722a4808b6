import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, test } from 'vitest';
import { ChatContext } from '@/conversation/chat-context';
import { createChat } from '@/navigation/create-chat';
import { Toast, ToastComponent } from '@/platform/toast';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { UserInfo } from '@/navigation/types';
import { ClientStores } from '@/testing/client-stores';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { companiesOf } from '../../../../../service/prospects/seed';
import { testService } from '../../../../../service/testing';
import type { OutreachAssistant } from '../../model/assistant';
import { useSidePanels } from '../shell/use-panels';
import { useAssistantChats } from '../shell/use-assistant-chats';
import { buildAcquireBatchKey } from './joined-batches';
import { OutreachAcquireJoinCard } from './OutreachAcquireJoinCard';
import { findOwnChat, resolveOutreachAssistantChat } from './resolve-assistant-chat';

const service = testService({ as: 'complete' });

const chat = (id: number, agent_id: number | null, created_at = '2025-03-07T09:00:00Z') => ({
  id,
  agent_id,
  created_at,
});
it.each([
  [
    'the chat of its schedule, even if it has no assistant id',
    [chat(1, 21), chat(9, null)],
    { kind: 'select', chatId: 9 },
  ],
  [
    'its newest chat; of equally new ones the first',
    [chat(1, 21, 'soon'), chat(2, 21), chat(3, 21), chat(4, 22, '2026-01-01T00:00:00Z')],
    { kind: 'select', chatId: 2 },
  ],
  ['its new, unsaved chat', [chat(-1, 21), chat(4, 22)], { kind: 'reuse_temp' }],
  [
    "a new chat, if the unsaved one is another assistant's",
    [chat(-1, 22), chat(4, null)],
    { kind: 'create_temp' },
  ],
])('selects %s', (_, conversations, expected) => {
  expect(resolveOutreachAssistantChat({ agentId: 21, scheduleChatId: 9, conversations })).toEqual(expected);
});

it("an administrator gets a separate chat with a colleague's assistant", () => {
  const conversations = [{ ...chat(9, 21), user_id: 'u-quota' }];
  const userInfo = { user_id: 'u-admin' } as UserInfo;
  const assistant = { id: 21, schedule_chat_id: 9 } as OutreachAssistant;
  expect(findOwnChat(assistant, { conversations, userInfo })).toEqual({ kind: 'create_temp' });
});

const joinableCompanies = () =>
  companiesOf(service.world, ACCOUNTS.complete.user_id).filter(
    ({ outreach_agent_id, key_contact }) => !outreach_agent_id && key_contact.some(({ email }) => email),
  );
const INVALID_IDS = [0, -3, 7.5];
const offer = () => screen.getAllByRole('button', { name: '把刚获客的 1 家加入触达池' })[0]!;
test('adds found companies once, also if two cards offer them, and keeps the offer if they cannot be loaded', async () => {
  const user = userEvent.setup();
  const { id } = joinableCompanies()[0]!;
  const companies = [id, String(id), ...INVALID_IDS].map((one) => ({ id: one as number }));
  const batchKey = buildAcquireBatchKey(88, [id]);
  const card = (
    <OutreachAcquireJoinCard companies={companies} agentId={21} batchKey={batchKey} readOnly={false} />
  );
  render(
    <>
      {card}
      {card}
      <ToastComponent />
    </>,
    { wrapper: ClientStores },
  );
  service.faults.add({ path: '/prospect/companies', status: 400, error: '潜客库正在维护' });
  await user.click(offer());
  expect(await screen.findByText('潜客库正在维护')).toBeTruthy();
  expect(screen.queryByRole('dialog', { name: '加入触达池' })).toBeNull();

  service.faults.clear();
  await user.click(offer());
  await user.click(await screen.findByRole('button', { name: '确认加入并启动（1）' }));
  expect(await screen.findAllByText('这一批已加入触达池，可在左侧触达池查看进度。')).toHaveLength(2);
});

test('reports how many of the found companies were added', async () => {
  const user = userEvent.setup();
  const companies = joinableCompanies().slice(0, 2);
  render(<OutreachAcquireJoinCard companies={companies} agentId={21} batchKey="two" readOnly={false} />, {
    wrapper: ClientStores,
  });
  await user.click(screen.getByRole('button', { name: '把刚获客的 2 家加入触达池' }));
  await user.click((await screen.findAllByRole('checkbox', { name: /^(取消)?选择 / }))[0]!);
  await user.click(await screen.findByRole('button', { name: '确认加入并启动（1）' }));
  expect(await screen.findByText(/^这一批 2 家中有 1 家已加入触达池/)).toBeTruthy();
});

/** Renders the side panel's chats with Luna, who has one chat already. */
async function renderChatsWithLuna() {
  const { data } = await createChat('Luna', 21, 'followed');
  const { id: chatId } = data as { id: number };
  const { result } = renderHook(
    () => {
      const panels = useSidePanels(1200);
      return {
        startAcquire: useAssistantChats({ id: 21, name: 'Luna' }, panels).startAcquire,
        openPanel: panels.open,
        closePanel: panels.close,
        chats: ChatContext.useStoreApi(),
        hasListFailed: useNavigationContext((state) => state.chatListFailed),
        isListed: useNavigationContext(({ conversations }) => conversations.some(({ id }) => id === chatId)),
      };
    },
    { wrapper: ClientStores },
  );
  /** The message that the opened chat will send. */
  const messageToSend = () => result.current.chats.getState().peekPendingComposerIntent();
  return { chatId, result, messageToSend };
}

test('a paid search does not create a second chat while the chat list is missing', async () => {
  const stopFailing = service.faults.add({ path: '/chats', method: 'GET', status: 503 });
  const { chatId, result, messageToSend } = await renderChatsWithLuna();
  await waitFor(() => expect(result.current.hasListFailed).toBe(true));
  act(() => result.current.startAcquire('帮我找客户', { autoSend: true }));
  // Taken at once, because another message can replace this one at any time.
  const retry = await waitFor(() => {
    const { message } = Toast.getState();
    expect(message?.text1).toContain('未作任何更改');
    return message!.props!.action!.onPress;
  });
  expect(messageToSend()).toBeNull();
  stopFailing();
  act(() => retry());
  await waitFor(() =>
    expect(messageToSend()).toMatchObject({
      presetChatInput: '帮我找客户',
      autoSend: true,
      targetConversationId: chatId,
    }),
  );
});

test('a chat opens only once its paid search is ready to be sent; closing it before that ends the search', async () => {
  const { chatId, result, messageToSend } = await renderChatsWithLuna();
  await waitFor(() => expect(result.current.isListed).toBe(true));
  service.faults.add({ path: `/chats/${chatId}/messages`, method: 'GET', slow: 300 });
  act(() => result.current.startAcquire('帮我找客户', { autoSend: true }));
  await waitFor(() => expect(result.current.openPanel).toBe('side'));
  expect(messageToSend()).toMatchObject({ autoSend: true });
  act(() => result.current.closePanel());
  expect(messageToSend()).toBeNull();
});
