import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useLayoutEffect, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { StoreApi } from 'zustand';
import { createChat } from '@/navigation/create-chat';
import { navigationContext, type NavigationContextValue } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { pause } from '@/platform/pause';
import { navigation } from '@/routing/navigation';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { useOptionalSharingStore, type SharingState } from '@/team/sharing/store';
import { messagesOf } from '../../../../service/chat/message-store';
import { testService } from '../../../../service/testing';
import { ChatContext, type ChatContextValue } from '@/conversation/chat-context';
import type { ChatMessage } from '@/conversation/types';
import ChatPage from './ChatPage';
import { ChatWindow } from './ChatWindow';
// Lazy parts: loaded here so that loading does not count towards a test's timeout.
import '@/conversation/stream/connection-module';
import '../cards/panel/ChatResultsPanel';
import '../composer/AttachedItems';
import '../composer/PhoneAttachPanel';
import './header/ChatDesktopHeader';
import './list/ChatMessagesFlatList';
import './list/ChatOutlineRail';
import './previews/ChatPreviews';
import './selection/MessageSelectionToolbar';
import './selection/SharingLinkModal';

const drawn: string[] = [];
vi.mock('./bubble/AnswerNotice', () => ({
  // Rendered once in each answer, so it counts the renders of answers.
  AnswerNotice: ({ message }: { message: ChatMessage }) => void drawn.push(String(message.id)),
}));

const service = testService({ as: 'complete' });
beforeEach(() => {
  for (const level of ['error', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  // jsdom has no layout, so the list and its rows get fixed sizes.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(1100);
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(100);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(900);
});

let chat: StoreApi<ChatContextValue>;
let navigationStore: StoreApi<NavigationContextValue>;
let sharing: StoreApi<SharingState>;
/** Makes the stores of the rendered page available to the tests. */
function Stores() {
  const [forChat, forShell, forSharing] = [
    ChatContext.useStoreApi(),
    navigationContext.useStoreApi(),
    useOptionalSharingStore(),
  ];
  useLayoutEffect(() => {
    chat = forChat;
    navigationStore = forShell;
    sharing = forSharing as StoreApi<SharingState>;
  }, [forChat, forShell, forSharing]);
  return null;
}
async function draw(address: string, page = <ChatPage />) {
  startRouter(address);
  render(
    <>
      <Stores />
      {page}
    </>,
    { wrapper: ClientStores },
  );
  await waitFor(() => expect(navigationStore.getState().chatListLoaded).toBe(true));
}
const open = (id: number) => act(() => navigationStore.getState().handlerSelectConversationById(id));
// The companies beside the chat are articles, too.
const texts = () => Array.from(document.querySelectorAll('[role=log] article'), (row) => row.textContent);
const message = (id: number, text: string, type: ChatMessage['type'] = 'SYSTEM'): ChatMessage => ({
  id,
  type,
  message: text,
});

test("shows each chat's own messages when another chat responds late", async () => {
  await draw('/chat/101');
  // The count on the prospect list's card arrives last.
  await waitFor(() => expect(texts().join('')).toContain('已找到 42 个客户'));
  const first = texts();
  const before = chat.getState().getMessagesFromMemory(101);

  service.faults.add({ path: '/chats/:id/messages', method: 'GET', slow: 150, times: 1 });
  open(102);
  expect(screen.getByText('加载消息中...')).toBeTruthy();
  open(101);
  expect(texts()).toEqual(first);
  await waitFor(() => expect(chat.getState().getMessagesFromMemory(102)[0]?.chat_id).toBe(102));
  expect(texts()).toEqual(first);

  act(() => navigationStore.getState().addNewChat());
  expect(texts()).toEqual([]);
  expect(chat.getState().getMessagesFromMemory(101)).toEqual(before);
});

test('loads a favourites group separately from its chat', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  const before = chat.getState().getMessagesFromMemory(101);
  const picked = before[1]?.id ?? 0;
  await act(() => navigationStore.getState().createMessageFavorite(101, [picked], '名单'));
  await act(() => navigationStore.getState().refreshFavoriteGroups());
  const group = navigationStore.getState().favoriteChatGroups.find(({ name }) => name === '名单');
  act(() => {
    navigationStore.getState().setIsFavoriteMode(true);
    navigationStore.getState().handlerSelectConversationById(101);
    navigationStore.getState().setSelectedGroupId(group?.id ?? 0);
  });
  await waitFor(() => expect(texts()).toHaveLength(1));
  expect(chat.getState().getMessagesFromMemory(101)).toBe(before);

  fireEvent.click(await screen.findByRole('button', { name: '返回原对话' }));
  await waitFor(() => expect(texts()).toHaveLength(before.length));
});

test('sends and stores nothing for a shared chat', async () => {
  await draw(
    '/chat',
    <ChatWindow mode="sharing" selectedConvo={{ id: 103, name: '分享' }} isPhone={false} />,
  );
  open(103);
  act(() => sharing.setState({ groupMessages: [message(5, '共享的回答')] }));
  await waitFor(() => expect(texts()).toHaveLength(1));
  expect(service.requests.map(({ path }) => path).filter((path) => path.startsWith('/chats/103'))).toEqual(
    [],
  );
  expect(chat.getState().getMessagesFromMemory(103)).toEqual([]);
});

test.each([
  ['by hand', 101, (button: HTMLElement) => fireEvent.click(button)],
  ['when the computer is online again', 105, () => fireEvent(window, new Event('online'))],
])('shows an error instead of an empty chat after a failed load, and retries %s', async (_, id, again) => {
  service.faults.add({ path: '/chats/:id/messages', method: 'GET', times: 1 });
  await draw(`/chat/${id}`);
  again(await screen.findByRole('button', { name: '重试' }));
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
});

test('loads the chat in the address even if the chat list fails', async () => {
  service.faults.add({ path: '/chats', status: 503 });
  startRouter('/chat/101');
  render(<ChatPage />, { wrapper: ClientStores });
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  expect(window.location.hash).toBe('#/chat/101');
});

test('replaces a deleted chat by a new one and keeps the typed text with its companies', async () => {
  await draw('/chat/101');
  open(999);
  const quotes = [{ type: 'company_basic', id: 3, display_name: 'Muster GmbH' } as const];
  act(() => {
    navigationStore.getState().setChatInput('写到一半');
    chat.getState().setComposerQuotes(quotes);
  });
  await waitFor(() => expect(navigationStore.getState().selectedConversationId).toBe(-1));
  expect(navigationStore.getState().chatInput).toBe('写到一半');
  expect(chat.getState().composerQuotes).toEqual(quotes);
  expect(window.location.hash).toBe('#/chat');
});

test('renders one row for streamed text, and none while typing', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  const newest = chat.getState().getMessagesFromMemory(101).at(-1);
  drawn.length = 0;
  act(() =>
    chat
      .getState()
      .setMessages(101, (all) =>
        all.map((one) => (one === newest ? { ...one, message: '又来了一句' } : one)),
      ),
  );
  expect(screen.getByText('又来了一句')).toBeTruthy();
  expect(new Set(drawn)).toEqual(new Set([String(newest?.id)]));

  drawn.length = 0;
  await userEvent.type(screen.getByPlaceholderText(/输入公司名/), '找买家');
  expect(drawn).toEqual([]);
});

const bar = () => within(screen.getByLabelText('选择消息'));
test('saves the selected messages as favourites', async () => {
  const user = userEvent.setup();
  await draw('/chat/101');
  await user.click((await screen.findAllByRole('button', { name: '收藏' }))[0]!);
  expect(bar().getByText('2 / 4')).toBeTruthy();
  // Also selects its answer.
  await user.click(screen.getAllByRole('checkbox', { name: '选择这条提问', checked: false })[0]!);
  await user.click(bar().getByText('收藏所选对话'));
  await waitFor(() => expect(screen.queryByLabelText('选择消息')).toBeNull());
  const message_ids = messagesOf(service.world, 101).map(({ id }) => id);
  expect(service.sent('POST /favorite/messages')).toMatchObject([{ message_ids }]);
});

test('shares selected messages by a link: shows a failure, and copies a new link', async () => {
  const user = userEvent.setup();
  await draw('/chat/101');
  await user.click(await screen.findByLabelText('分享对话'));
  await screen.findByLabelText('选择消息');
  expect(bar().getByRole('checkbox')).toHaveProperty('checked', true);
  await user.click(bar().getByRole('checkbox'));
  expect(bar().getByText('创建分享链接')).toHaveProperty('disabled', true);
  await user.click(bar().getByRole('checkbox'));

  service.faults.add({ path: '/sharing/messages', status: 400, times: 1 });
  await user.click(bar().getByText('创建分享链接'));
  await waitFor(() => expect(screen.queryByLabelText('选择消息')).toBeNull());
  expect(screen.queryByText('分享链接已生成')).toBeNull();

  await user.click(screen.getByLabelText('分享对话'));
  await user.click(bar().getByText('创建分享链接'));
  const link = await screen.findByLabelText<HTMLTextAreaElement>('分享链接');
  expect(new URL(link.value).searchParams.get('sharing_hash')).toMatch(/^share\+\d+\/101$/);

  // Clipboard access is denied, so the link is selected for manual copying.
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'));
  await user.click(screen.getByText('复制链接'));
  await waitFor(() => expect(link.selectionEnd).toBe(link.value.length));
  await screen.findByText(/请手动复制/);
});

test('the link of a chat that the user has left meanwhile is not shown in the next one', async () => {
  const user = userEvent.setup();
  await draw('/chat/101');
  await user.click(await screen.findByLabelText('分享对话'));
  service.faults.add({ path: '/sharing/messages', slow: 200, times: 1 });
  await user.click(bar().getByText('创建分享链接'));
  open(102);
  await pause(500);
  expect(service.sent('POST /sharing/messages')).toHaveLength(1);
  expect(screen.queryByText('分享链接已生成')).toBeNull();
});

test('closes favourites and message selection when the user asks something', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  act(() => {
    navigationStore.getState().setIsFavoriteMode(true);
    navigationStore.getState().setSelectedGroupId(1);
    navigationStore.getState().handlerSelectConversationById(101);
  });
  act(() => navigation.navigate('/chat/102'));
  expect(navigationStore.getState()).toMatchObject({ selectedConversationId: 102, isFavoriteMode: false });

  fireEvent.click(await screen.findByLabelText('分享对话'));
  await screen.findByLabelText('选择消息');
  act(() => emitCrossPlatformEvent('sendPrebuildPrompt', { prompt: '帮我获取更多客户' }));
  await waitFor(() => expect(service.sent('POST /chats/102/messages')).toHaveLength(1));
  expect(screen.queryByLabelText('选择消息')).toBeNull();
});

test('deletes an answer together with its question, locally and at the service', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().join('')).toContain('里面有多少家能直接联系到采购'));
  const release = service.hold('DELETE /chats/:id/messages');
  fireEvent.click(screen.getAllByRole('button', { name: '删除' }).at(-1)!);
  fireEvent.click(within(await screen.findByRole('dialog')).getByRole('button', { name: '删除' }));
  await waitFor(() => expect(texts().join('')).not.toContain('里面有多少家能直接联系到采购'));
  expect(texts()).toHaveLength(2);
  await act(() => chat.getState().refreshMessagesFromServer(101));
  release();
  await waitFor(() => expect(service.sent('DELETE /chats/101/messages')).toHaveLength(1));
  await waitFor(() => expect(texts()).toHaveLength(2));
});

test('sends a request for a missing chat once, in a new chat', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  act(() =>
    chat
      .getState()
      .enqueueComposerIntent({ targetConversationId: 999, autoSend: true, presetChatInput: '找德国买家' }),
  );
  await waitFor(() => expect(service.sent('POST /chats')).toHaveLength(1));
  await waitFor(() => expect(navigationStore.getState().selectedConversationId).toBeGreaterThan(1000));
  expect(
    service.requests.filter(({ method, path }) => method === 'POST' && path === '/chats/101/messages'),
  ).toEqual([]);
});

test.each([true, false])(
  'sends a request for a chat created on another device there, or not at all without the chat list (list loaded: %s)',
  async (isRead) => {
    await draw('/chat/101');
    await waitFor(() => expect(texts().length).toBeGreaterThan(1));
    const created = await createChat('手机上的对话', null, 'followed');
    if (created.error !== undefined) throw new Error(created.error);
    const { id } = created.data;
    if (!isRead) service.faults.add({ path: '/chats', method: 'GET', status: 503 });
    const intent = { targetConversationId: id, autoSend: true, presetChatInput: '找法国买家' };
    act(() => chat.getState().enqueueComposerIntent(intent));
    if (isRead) await waitFor(() => expect(service.sent(`POST /chats/${id}/messages`)).toHaveLength(1));
    else await waitFor(() => expect(navigationStore.getState().chatInput).toBe('找法国买家'));
    expect(service.sent('POST /chats')).toHaveLength(1);
  },
);

test('sends a request that must reuse its chat there, whatever chat is open', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  const intent = { targetConversationId: '102', reuseCurrentConversation: true, presetChatInput: '再找一批' };
  act(() => chat.getState().enqueueComposerIntent({ ...intent, autoSend: true }));
  await waitFor(() => expect(service.sent('POST /chats/102/messages')).toHaveLength(1));
  expect(service.sent('POST /chats/101/messages')).toEqual([]);
});

test('does not automatically send a question that was queued long ago for a window that never opened', async () => {
  await draw('/chat/101', <LaterPage />);
  const intent = { targetConversationId: 102, reuseCurrentConversation: true, presetChatInput: '挖掘联系人' };
  act(() => chat.getState().enqueueComposerIntent({ ...intent, autoSend: true }));
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now + 3_600_000);
  fireEvent.click(screen.getByRole('button', { name: '打开' }));
  await waitFor(() => expect(navigationStore.getState().selectedConversationId).toBe(102));
  await waitFor(() => expect(navigationStore.getState().chatInput).toBe('挖掘联系人'));
  expect(service.sent('POST /chats/102/messages')).toEqual([]);
  clock.mockRestore();
});
function LaterPage() {
  const [isOpen, setOpen] = useState(false);
  return isOpen ? (
    <ChatPage />
  ) : (
    <button type="button" onClick={() => setOpen(true)}>
      打开
    </button>
  );
}

/** The chat page, remounted each time the user returns to it. */
function Visits() {
  const [visit, setVisit] = useState(0);
  return (
    <>
      <button type="button" onClick={() => setVisit(visit + 1)}>
        回来
      </button>
      <ChatPage key={visit} />
    </>
  );
}
test('replaces an unchanged prompt by the next one, also after visiting another page', async () => {
  await draw('/chat/101', <Visits />);
  for (const presetChatInput of ['写开发信', '补联系人']) {
    act(() => chat.getState().enqueueComposerIntent({ reuseCurrentConversation: true, presetChatInput }));
    await waitFor(() => expect(navigationStore.getState().chatInput).toBe(presetChatInput));
    fireEvent.click(screen.getByRole('button', { name: '回来' }));
  }
});

test("shows a colleague's open question read-only, without hiding buttons", async () => {
  await draw('/chat/102');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  const ask = { approval_id: 'a', message: '是否继续背调？', options: [{ label: '继续背调', value: 0 }] };
  act(() => chat.getState().setMessages(102, () => [{ ...message(7, ''), interrupts: [ask] }]));
  await waitFor(() => expect(screen.getByText('是否继续背调？').closest('article')).toBeNull());
  expect(screen.queryByRole('button', { name: '复制' })).toBeNull();

  act(() =>
    navigationStore
      .getState()
      .setConversations((chats) =>
        chats.map((one) => (one.id === 102 ? { ...one, user_id: 'a colleague' } : one)),
      ),
  );
  await waitFor(() => expect(screen.getByText('是否继续背调？').closest('article')).not.toBeNull());
  expect(screen.getByRole('button', { name: '复制' })).toBeTruthy();
});

test('a press on a message focuses the text box, also after messages were selected', async () => {
  const user = userEvent.setup();
  await draw('/chat/101');
  await waitFor(() => expect(texts().length).toBeGreaterThan(1));
  const pressMessage = () => user.click(document.querySelector('[role=log] article')!);
  await user.click(await screen.findByLabelText('分享对话'));
  await screen.findByLabelText('选择消息');
  await pressMessage();
  await user.keyboard('{Escape}');
  await screen.findByPlaceholderText(/输入公司名/);
  await pressMessage();
  expect(document.activeElement).toBe(screen.getByPlaceholderText(/输入公司名/));
});

test('the messages stay on the screen when the user clears the cache', async () => {
  await draw('/chat/101');
  await waitFor(() => expect(texts().join('')).toContain('已找到 42 个客户'));
  await act(() => chat.getState().clearAllCache());
  // Renders the window.
  await act(async () => navigationStore.setState({ creatingNewChat: true }));
  expect(texts().join('')).toContain('已找到 42 个客户');
});
