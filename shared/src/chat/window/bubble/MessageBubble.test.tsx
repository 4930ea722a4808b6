import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useMemo } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { createStore } from 'zustand';
import { Toast } from '@/platform/toast';
import { navigationContext } from '@/navigation/navigation-context';
import { feedbacks } from '../../../../../service/shell/seed';
import { testService } from '../../../../../service/testing';
import { ChatContext } from '@/conversation/chat-context';
import { ChatSession } from '@/conversation/chat-session';
import { createChatStore } from '@/conversation/create-chat-store';
import { useChatMessages } from '@/conversation/use-chat-messages';
import type { ChatMessage } from '@/conversation/types';
import { ChatViewContext, type ChatView } from '../chat-view';
import { findPartnerMessage } from '../model/partner';
import { exampleMessages } from './example-messages';
import { MessageBubble } from './MessageBubble';

const service = testService({ as: 'complete' });
const CHAT = 101;
const question: ChatMessage = { id: 1, chat_id: CHAT, type: 'USER', message: '找德国的买家' };
const answer: ChatMessage = {
  id: 2,
  chat_id: CHAT,
  type: 'SYSTEM',
  message: '找到 42 家，见[名单](https://list.example)。',
};

let session: ChatSession;
let chat: ReturnType<typeof createChatStore>;
let selectedIds: (number | string)[];
beforeEach(() => {
  session = new ChatSession();
  chat = createChatStore(session);
  selectedIds = [];
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(window, 'open').mockReturnValue(null);
});
const shown = () => chat.getState().getMessagesFromMemory(CHAT);
const ids = () => shown().map(({ id }) => id);

function Rows({ view: more }: { view?: Partial<ChatView> | undefined }) {
  const messages = useChatMessages(CHAT);
  const view = useMemo<ChatView>(
    () => ({
      chatId: CHAT,
      mode: 'normal',
      exportMode: false,
      ownChat: true,
      ownerInitial: '',
      composerInterrupt: null,
      disableWalkit: true,
      showBatchActions: false,
      onSetMessages: (update) => chat.getState().setMessages(CHAT, update),
      findPartner: (id, type) => findPartnerMessage(shown(), id, type),
      scrollToNewest: () => {},
      ...more,
    }),
    [more],
  );
  return (
    <ChatViewContext value={view}>
      {messages.map((message, index) => (
        <MessageBubble
          key={message.id}
          message={message}
          isLast={index === messages.length - 1}
          isGenerating={false}
          isLatestAssistant={index === messages.length - 1 && message.type === 'SYSTEM'}
        />
      ))}
    </ChatViewContext>
  );
}

function open(messages: ChatMessage[], view?: Partial<ChatView>) {
  chat.getState().setMessages(CHAT, messages);
  const navigation = createStore(() => ({
    chatFavoriteMode: false,
    isFavoriteMode: false,
    selectedMessages: selectedIds,
    setSelectedMessages: (change: (now: typeof selectedIds) => typeof selectedIds) => {
      selectedIds = change(selectedIds);
    },
  }));
  render(
    <ChatContext.Provider store={chat}>
      <navigationContext.Provider store={navigation as never}>
        <Rows view={view} />
      </navigationContext.Provider>
    </ChatContext.Provider>,
  );
  return userEvent.setup();
}
const tools = (at: number) => within(screen.getAllByRole('toolbar', { name: '消息操作' })[at] as HTMLElement);
const like = () => tools(1).getByRole('button', { name: '有帮助' });
const deleted = () => service.requests.filter(({ method }) => method === 'DELETE').map(({ query }) => query);

test('shows a like only after the service has accepted it', async () => {
  const user = open([question, answer]);
  service.faults.add({ path: '/feedbacks/message', times: 1 });
  await user.click(like());
  await waitFor(() => expect(service.sent('POST /feedbacks/message')).toHaveLength(1));
  expect(like().getAttribute('aria-pressed')).toBe('false');
  await user.click(like());
  await waitFor(() => expect(like().getAttribute('aria-pressed')).toBe('true'));
  expect(service.sent('POST /feedbacks/message').at(-1)).toEqual({
    message_id: 2,
    type: 'LIKE',
    tag: 'OTHER',
  });
});

test('keeps the focus in the text box when copying and liking', async () => {
  const user = open([question, answer]);
  render(<textarea aria-label="下一个问题" />);
  const field = screen.getByLabelText('下一个问题');
  field.focus();
  for (const name of ['复制', '有帮助']) await user.click(tools(1).getByRole('button', { name }));
  expect(document.activeElement).toBe(field);
});

test('requires a reason for a dislike and keeps the text until the service accepts it', async () => {
  const user = open([question, answer]);
  const dislike = () => user.click(tools(1).getByRole('button', { name: '没有帮助' }));
  await dislike();
  await user.type(screen.getByRole('textbox'), '缺少邮箱');
  await user.keyboard('{Escape}');
  await dislike();
  const form = within(screen.getByRole('dialog', { name: '反馈' }));
  const submit = () => user.click(form.getByRole('button', { name: '提交' }));
  await submit();
  expect(form.getByRole('alert').textContent).toBe('请先选择一个原因');
  expect(service.sent('POST /feedbacks/message')).toEqual([]);

  await user.click(form.getByRole('radio', { name: '信息不全' }));
  service.faults.add({ path: '/feedbacks/message', times: 1 });
  await submit();
  await waitFor(() => expect(service.sent('POST /feedbacks/message')).toHaveLength(1));
  await waitFor(() => expect(form.getByRole('button', { name: '提交' }).ariaDisabled).not.toBe('true'));
  expect(form.getByRole<HTMLTextAreaElement>('textbox').value).toBe('缺少邮箱');
  expect(Toast.getState().message?.type).toBe('error');
  await submit();
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(shown()[1]?.feedback_type).toBe('DISLIKE');
  const sent = { message_id: 2, type: 'DISLIKE', tag: 'INCOMPLETE', description: '缺少邮箱' };
  expect(service.sent('POST /feedbacks/message').at(-1)).toEqual(sent);
});

test('a dislike during a slow like wins', async () => {
  const user = open([question, answer]);
  service.faults.add({ path: '/feedbacks/message', slow: 300, times: 1 });
  await user.click(like());
  await user.click(tools(1).getByRole('button', { name: '没有帮助' }));
  const form = within(screen.getByRole('dialog', { name: '反馈' }));
  await user.click(form.getByRole('radio', { name: '信息不全' }));
  await user.click(form.getByRole('button', { name: '提交' }));
  const stored = () => service.world.get(feedbacks).map(({ body }) => body['type']);
  await waitFor(() => expect(stored()).toEqual(['LIKE', 'DISLIKE']));
  await waitFor(() => expect(shown()[1]?.feedback_type).toBe('DISLIKE'));
});

test('feedback does not wait for that on another answer', async () => {
  const user = open([question, answer, { ...answer, id: 4 }]);
  const send = vi.spyOn(globalThis, 'fetch');
  const finish = service.hold('POST /feedbacks/message');
  for (const at of [1, 2]) await user.click(tools(at).getByRole('button', { name: '有帮助' }));
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2));
  finish();
});

const remove = async (user: ReturnType<typeof open>, at: number) => {
  await user.click(tools(at).getByRole('button', { name: '删除' }));
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '删除' }));
};

test('deletes question and answer together, and restores them in place when the service refuses', async () => {
  const later: ChatMessage = { ...question, id: 3, message: '再找十家' };
  const user = open([question, answer, later]);
  service.faults.add({ path: '/chats/:id/messages', method: 'DELETE', status: 500, times: 1 });
  const refuse = service.hold('DELETE /chats/:id/messages');
  await remove(user, 1);
  await waitFor(() => expect(ids()).toEqual([3]));
  chat.getState().setMessages(CHAT, (messages) => [...messages, { ...answer, id: 4 }]);
  refuse();
  await waitFor(() => expect(ids()).toEqual([1, 2, 3, 4]));
  expect(Toast.getState().message?.text1).toMatch(/^删除失败/);
  await remove(user, 0);
  await waitFor(() => expect(deleted()).toHaveLength(2));
  expect(ids()).toEqual([3, 4]);
  expect(decodeURIComponent(deleted()[1] ?? '')).toContain('message_ids=1,2');
  const stored = () => localStorage.getItem(`sw.chat.chat_messages_${CHAT}`) ?? '';
  await waitFor(() => expect(stored()).toContain('再找十家'));
  expect(stored()).not.toContain(question.message);
});

test('deletes an unsent question only locally; does not delete one whose answer is still streaming', async () => {
  const user = open([question, answer, { ...question, id: '1700000000000', failed: true }]);
  await remove(user, 2);
  expect(ids()).toEqual([1, 2]);
  session.states.setSSEState(CHAT, 'answering', 2);
  await remove(user, 0);
  expect(ids()).toEqual([1, 2]);
  expect(deleted()).toEqual([]);
  expect(Toast.getState().message?.text1).toBe('回答生成中，请结束后再删除');
});

test('before deleting a stopped answer, says that its question goes too', async () => {
  const user = open([question, { ...answer, type: 'CANCELLED' }]);
  await user.click(tools(1).getByRole('button', { name: '删除' }));
  expect(screen.getByRole('dialog').textContent).toContain('删除本条消息和该消息的提问');
});

test('selects a message with its partner by a click on the row, but not on its links, buttons and selected text', async () => {
  const user = open([question, answer]);
  await user.click(screen.getByRole('link', { name: '名单' }));
  await user.click(tools(1).getByRole('button', { name: '删除' }));
  await user.click(screen.getByRole('dialog'));
  await user.click(within(screen.getByRole('dialog')).getByRole('button', { name: '取消' }));
  const text = screen.getByText(/找到 42 家/);
  window.getSelection()?.selectAllChildren(text);
  fireEvent.click(text);
  expect(selectedIds).toEqual([]);
  window.getSelection()?.removeAllRanges();
  fireEvent.click(text);
  expect(selectedIds).toEqual([2, 1]);
});

test.each([
  ['the chat', {}, 1],
  ['a favourite, which is read-only', { onSetMessages: undefined }, 0],
])('offers to edit the question of a stopped answer in %s', (_, view, count) => {
  open([question, { ...answer, type: 'CANCELLED' }], view);
  expect(screen.queryAllByText('重新编辑问题')).toHaveLength(count);
});

test('shows a fallback for a message that fails to render, and tries again when it changes', async () => {
  open([question, answer], {
    renderMessageExtra(message) {
      if (message.message.startsWith('找到')) throw new Error('no such field');
      return null;
    },
  });
  expect(screen.getByText('找德国的买家')).toBeTruthy();
  expect(screen.getByText(/这条消息无法完整显示/).parentElement?.textContent).toContain('找到 42 家');
  chat.getState().setMessages(CHAT, [question, { ...answer, message: '共 42 家' }]);
  await screen.findByText('共 42 家');
  expect(screen.queryByText(/这条消息无法完整显示/)).toBeNull();
});

test('shows a photo that the browser cannot display as a file', () => {
  const files = ['名片.HEIC', '展位.png'].map((name) => ({
    key: `chat-image/${name}`,
    origin_file_name: name,
    mime_type: 'image/x',
  }));
  open([{ ...question, files }]);
  for (const { origin_file_name: name } of files)
    fireEvent.error(screen.getByRole('button', { name: `查看图片 ${name}` }).querySelector('img')!);
  expect(screen.getByRole('button', { name: '打开文件 名片.HEIC' })).toBeTruthy();
  expect(screen.getAllByText('图片加载失败')).toHaveLength(1);
});

test.each<[string, Partial<ChatView>, number]>([
  ['the user’s own chat', {}, 1],
  ['a shared chat', { mode: 'sharing' }, 0],
  ['a colleague’s chat', { ownChat: false }, 0],
])("opens library files and asks for feedback only in the user's own chat: %s", async (_, view, count) => {
  const kb_path = '/wiki/公司介绍.md';
  const file = { source: 'kb', key: '', kb_path, origin_file_name: '公司介绍.md', mime_type: '' } as const;
  const written = { ...answer, kb_used: true, intent: ['outreach_email'] };
  open([{ ...question, files: [file] }, written], view);
  expect(screen.getByText('公司介绍.md')).toBeTruthy();
  expect(screen.queryAllByRole('button', { name: '打开引用文件 公司介绍.md' })).toHaveLength(count);
  await act(() => new Promise((done) => setTimeout(done)));
  expect(service.sent('GET /feedbacks/eligibility')).toHaveLength(count);
});

test('keeps the steps collapsed after the row was unmounted', async () => {
  const messages = [question, { ...answer, status: '理解问题' }];
  const user = open(messages);
  await user.click(screen.getByRole('button', { name: '收起思考内容' }));
  cleanup();
  open(messages);
  expect(screen.queryByText('理解问题')).toBeNull();
  await user.click(screen.getByRole('button', { name: '展开思考内容' }));
  expect(screen.getByText('理解问题')).toBeTruthy();
});

test('renders only the row whose message has changed', async () => {
  const drawn: (number | string)[] = [];
  const renderMessageExtra = ({ id }: ChatMessage) => void drawn.push(id);
  open([question, answer, { ...question, id: 3 }, { ...answer, id: 4 }], { renderMessageExtra });
  drawn.length = 0;
  chat.getState().setMessages(CHAT, (messages) => messages.with(3, { ...answer, id: 4, message: '更多' }));
  await screen.findByText('更多');
  expect(new Set(drawn)).toEqual(new Set([4]));
});

test.each(Object.entries(exampleMessages))('renders %s for a shared image without controls', (_, message) => {
  render(<MessageBubble message={message} isLast isGenerating={false} isLatestAssistant={false} />);
  expect(screen.queryByRole('toolbar')).toBeNull();
  expect(screen.queryByText('这条消息无法完整显示')).toBeNull();
});
