import { act, render, screen } from '@testing-library/react';
import { memo, type ComponentType } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createStore } from 'zustand/vanilla';
import type { AuthContextValue, AuthData } from '@/core/auth';
import { clearHandoffSession, writeStoredSession } from '@/core/session/handoff-record';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { ChatMessage, MessageId } from './types';
import { ChatContext } from './chat-context';
import { connectChatSession } from './connect-chat-session';
import { createChatStore } from './create-chat-store';
import { rememberChatTitle } from '@/navigation/chat-titles';
import { ANSWER, CHAT, FULL_ANSWER, open, installFakeSearch, send, texts } from './testing/fake-search';
import { useChatMessages, useStreamState } from './use-chat-messages';

const fake = installFakeSearch();
beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

const old = (count: number): ChatMessage[] =>
  Array.from({ length: count }, (_, index) => ({
    id: index + 1,
    chat_id: CHAT,
    type: 'USER',
    message: `第${index + 1}条`,
  }));

function begin() {
  const session = open();
  const store = createChatStore(session);
  const auth = createStore(() => ({ authData: null }) as unknown as AuthContextValue);
  const signIn = (userId: string) =>
    auth.setState({ authData: { accessToken: `token of ${userId}`, userId } as AuthData });
  signIn('u1');
  const connect = () => connectChatSession(session, store, auth);
  const leave = connect();
  onTestFinished(leave);
  return { session, store, signIn, connect, leave, chat: store.getState() };
}

const List = ({ Row }: { Row: ComponentType<{ message: ChatMessage }> }) =>
  useChatMessages(CHAT).map((message) => <Row key={message.id} message={message} />);

test('a growing answer re-renders only its own row', async () => {
  const { session, store } = begin();
  session.messages.write(CHAT, old(50));
  const drawn = new Map<MessageId, number>();
  const count = (what: MessageId) => void drawn.set(what, (drawn.get(what) ?? 0) + 1);
  const Row = memo(({ message: { id, message } }: { message: ChatMessage }) => {
    count(id);
    return <p>{message}</p>;
  });
  const Composer = () => {
    count('composer');
    return <button>{useStreamState(CHAT, (state) => state.isGenerating) ? '停止' : '发送'}</button>;
  };
  render(
    <ChatContext.Provider store={store}>
      <List Row={Row} />
      <Composer />
    </ChatContext.Provider>,
  );
  send(session);
  await act(() => vi.advanceTimersByTimeAsync(180));
  expect(screen.getByRole('button', { name: '停止' })).toBeTruthy();
  const before = new Map(drawn);
  for (let step = 0; step < 10; step++) await act(() => vi.advanceTimersByTimeAsync(15));
  expect(screen.getByText(/找到 1000000 家客户/)).toBeTruthy();
  const redrawn = [...drawn].filter(([what, times]) => times !== before.get(what));
  expect(redrawn.map(([what]) => what)).toEqual([ANSWER]);
});

test('reads all pages when a chat opens, and only the last page after a turn', async () => {
  const { session, chat } = begin();
  fake.service.stored = old(25);
  fake.service.pageSize = 10;
  expect(await chat.getMessages(CHAT)).toHaveLength(25);
  expect(fake.service.count('GET messages')).toBe(3);
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(27);
  const reads = fake.service.requests.filter(({ route }) => route === 'GET messages').slice(3);
  expect(reads.map(({ query }) => query.get('last_message_id'))).toEqual(['20']);
});

test('loads messages sent from a phone when the user returns', async () => {
  const { chat } = begin();
  fake.service.stored = old(3);
  await chat.getMessages(CHAT);
  chat.setWatchedChatForStreamRecovery(CHAT);
  fake.service.stored = old(5);
  await vi.advanceTimersByTimeAsync(4000);
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(3);
  window.dispatchEvent(new Event('focus'));
  await vi.advanceTimersByTimeAsync(10);
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(5);
});

test('loads messages that could not be read after a restart once the service is back', async () => {
  const { session } = begin();
  fake.service.stored = old(3);
  await session.loader.refresh(CHAT);
  session.messages.change(CHAT, (list) => [
    ...list,
    { id: 'w', type: 'USER', message: '找客户', waiting: true },
  ]);
  await session.stored.saveMessagesToStorage(CHAT, session.messages.read(CHAT));

  const restarted = open();
  fake.service.isDown = true;
  restarted.poll.watch(CHAT);
  void restarted.loader.get(CHAT);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(restarted.messages.read(CHAT)).toHaveLength(4);
  fake.service.isDown = false;
  fake.service.stored = old(5);
  await vi.advanceTimersByTimeAsync(40_000);
  expect(restarted.messages.read(CHAT)).toHaveLength(6);
  expect(restarted.messages.find(CHAT, 'w')).toMatchObject({ waiting: false, failed: true });
  restarted.suspend();
});

test('a failed page rejects the read and keeps the messages', async () => {
  const { session, chat } = begin();
  session.messages.write(CHAT, old(3));
  fake.service.isOffline = true;
  await expect(chat.refreshMessagesFromServer(CHAT)).rejects.toThrow();
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(3);
});

const stored = () => Object.keys(localStorage).filter((key) => key.includes('chat_messages_'));
test('another user finds no messages and no stored copies of the previous one', async () => {
  const { session, chat, signIn } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  expect(stored()).toHaveLength(1);
  signIn('u1');
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(2);
  chat.setWatchedChatForStreamRecovery(CHAT);
  await vi.advanceTimersByTimeAsync(10);
  session.setAccount(null);
  const count = fake.service.requests.length;
  signIn('u2');
  await vi.advanceTimersByTimeAsync(10);
  expect(fake.service.requests.slice(count)).toEqual([]);
  expect(chat.getMessagesFromMemory(CHAT)).toEqual([]);
  expect(stored()).toEqual([]);
});

test.each(['cleared', 'removed by a full storage'])(
  'an unsent message survives when the copies of chats are %s',
  async (how) => {
    const { session, chat } = begin();
    fake.service.faults = [{ status: 402, body: { code: 40001 } }];
    send(session);
    await vi.advanceTimersByTimeAsync(60_000);
    session.messages.write(CHAT + 1, old(1));
    session.save(CHAT + 1);
    await vi.advanceTimersByTimeAsync(10);
    expect(stored()).toHaveLength(2);
    if (how === 'cleared') await chat.clearAllCache();
    else for (const key of stored()) localStorage.removeItem(key);
    expect(stored()).toEqual([]);
    expect(chat.getMessagesFromMemory(CHAT)).toMatchObject([{ message: '找客户', failed: true }]);
    fake.service.stored = old(2);
    const restarted = open();
    await restarted.loader.get(CHAT);
    await vi.advanceTimersByTimeAsync(10);
    expect(restarted.messages.read(CHAT)).toMatchObject([{ id: 1 }, { id: 2 }, { failed: true }]);
  },
);

test('stores messages again after a full storage has removed everything', async () => {
  const { session, chat } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(1000);
  for (const key of Object.keys(localStorage)) if (key.startsWith('sw.chat.')) localStorage.removeItem(key);
  await chat.refreshMessagesFromServer(CHAT);
  await vi.advanceTimersByTimeAsync(10);
  expect(stored()).toHaveLength(1);
});

function beginViewSession(userId: string): void {
  const expiresAt = new Date(Date.now() + 3_600_000).toISOString();
  writeStoredSession({ token: 'view', userId, expiresAt });
  onTestFinished(clearHandoffSession);
}
test('a view session stores no messages on the device', async () => {
  beginViewSession('u1');
  const { session } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  expect(stored()).toEqual([]);
});

test.each(['recover', 'poll'])(
  'a pending "%s" of the previous user adds nothing for the next one',
  async (who) => {
    const { session, chat, signIn } = begin();
    send(session);
    await vi.advanceTimersByTimeAsync(200);
    session.streams.close(CHAT);
    if (who === 'poll') void session.poll.runStreamStatusPollTick(CHAT);
    else void session.recovery.recoverChatStream(CHAT);
    signIn('u2');
    await vi.advanceTimersByTimeAsync(1000);
    expect(chat.getMessagesFromMemory(CHAT)).toEqual([]);
    expect(session.states.isBusy(CHAT)).toBe(false);
  },
);

test("a view session keeps the user's own stored messages", async () => {
  const { session, signIn } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  const own = localStorage.getItem(stored()[0] ?? '');
  beginViewSession('u2');
  signIn('u2');
  await session.stored.saveMessagesToStorage(CHAT, []);
  expect(localStorage.getItem(stored()[0] ?? '')).toBe(own);
});

test('signing out removes the copies of chats, also of those still loading, but no unsent questions', async () => {
  const { session, signIn } = begin();
  const failed: ChatMessage = { id: 9, type: 'USER', message: '没有发出', failed: true };
  const save = () => session.stored.saveMessagesToStorage(CHAT, [...old(3), failed]);
  await save();
  localStorage.setItem(`sw.chat.chat_card_sidebar_v2_${CHAT}`, '{"value":{"tabs":[{"label":"德国进口商"}]}}');
  expect(stored()).toHaveLength(1);
  window.dispatchEvent(new Event('UzoLogout'));
  // The session is still being removed.
  signIn('u1');
  await save();
  await vi.advanceTimersByTimeAsync(10);
  expect(stored()).toEqual([]);
  expect(JSON.stringify(localStorage)).not.toContain('德国进口商');
  expect(JSON.stringify(localStorage)).toContain('没有发出');
});

test('signing out ends the streams and empties the composer', async () => {
  const { session, store, chat } = begin();
  send(session);
  chat.setComposerQuotes([{ type: 'company_basic', id: 1, display_name: '甲' }]);
  await vi.advanceTimersByTimeAsync(200);
  window.dispatchEvent(new Event('UzoLogout'));
  const shown = chat.getMessage(CHAT, ANSWER)?.message;
  await vi.advanceTimersByTimeAsync(1000);
  expect(session.streams.isOpen(CHAT)).toBe(false);
  expect(store.getState().composerQuotes).toEqual([]);
  expect(chat.getMessage(CHAT, ANSWER)?.message).toBe(shown);
});

test.each([
  ['during an answer', 100],
  ['after its connection broke', 250],
])(
  'a page unmounted %s sends no requests; the answer is complete once it is mounted again',
  async (_, unmountedAt) => {
    fake.service.faults = [{ cutAfter: 9 }];
    const { session, chat, connect, leave } = begin();
    send(session);
    await vi.advanceTimersByTimeAsync(unmountedAt);
    leave();
    const count = fake.service.requests.length;
    await vi.advanceTimersByTimeAsync(10_000);
    expect(fake.service.requests).toHaveLength(count);
    onTestFinished(connect());
    await vi.advanceTimersByTimeAsync(1000);
    expect(chat.getMessage(CHAT, ANSWER)?.message).toBe(FULL_ANSWER);
  },
);

test('deleting a chat during an answer removes all of its data', async () => {
  const { session, chat } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(200);
  expect(stored()).toHaveLength(1);
  emitCrossPlatformEvent('chat:deleted', { chatId: CHAT });
  await vi.advanceTimersByTimeAsync(5000);
  expect(session.states.isBusy(CHAT)).toBe(false);
  expect(chat.getMessagesFromMemory(CHAT)).toEqual([]);
  expect(stored()).toEqual([]);
});

test('a failed stop leaves the answer running', async () => {
  const { session, chat } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(100);
  fake.service.isOffline = true;
  expect(await chat.stopChatGeneration(CHAT)).toBe(false);
  expect(chat.getSSEStreamState(CHAT).isGenerating).toBe(true);
});

test.each([true, false])(
  'a stop ends the answer even if its connection is dead (still answering: %s)',
  async (isAnswering) => {
    const { session, chat } = begin();
    send(session);
    await vi.advanceTimersByTimeAsync(100);
    fake.service.isStalled = true;
    await vi.advanceTimersByTimeAsync(isAnswering ? 50 : 4000);
    expect(await chat.stopChatGeneration(CHAT)).toBe(isAnswering);
    if (isAnswering) await vi.advanceTimersByTimeAsync(5000);
    expect(session.states.isBusy(CHAT)).toBe(false);
    expect(texts(chat.getMessagesFromMemory(CHAT))).toEqual(texts(fake.service.messages));
  },
);

test('a stop request waits until its message has arrived, even on a slow connection', async () => {
  const { session, chat } = begin();
  fake.service.questionDelay = 2000;
  send(session);
  const stopped = chat.stopChatGeneration(CHAT);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await stopped).toBe(true);
  expect(session.states.isBusy(CHAT)).toBe(false);
  expect(chat.getMessage(CHAT, ANSWER)?.message).not.toBe(FULL_ANSWER);
});

test("a stop request that arrives after the answer's end does not stop the next one", async () => {
  const { session, chat } = begin();
  const { service } = fake;
  const { script: completeAnswer } = service;
  service.stopDelay = 3000;
  send(session);
  await vi.advanceTimersByTimeAsync(100);
  const stopped = chat.stopChatGeneration(CHAT);
  await vi.advanceTimersByTimeAsync(2900);
  expect(session.states.isBusy(CHAT)).toBe(false);
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await stopped).toBe(false);
  expect(service.sent).toHaveLength(2);
  expect(service.script).toBe(completeAnswer);
});

const quote = (id: number, display_name: string) => ({ type: 'company_basic' as const, id, display_name });
test('composer requests: the last one wins, quotes are merged', () => {
  const { chat, store } = begin();
  chat.setComposerQuotes([quote(3, '丙')]);
  chat.enqueueComposerIntent({ quotes: [quote(1, '甲'), quote(2, '乙')], autoSend: true });
  chat.enqueueComposerIntent({ quotes: [quote(1, '甲方')], presetChatInput: '背调' });
  expect(store.getState().composerIntentVersion).toBe(2);
  expect(chat.consumePendingComposerIntent()).toEqual({
    presetChatInput: '背调',
    quotes: [quote(1, '甲方'), quote(2, '乙')],
  });
  expect(chat.consumePendingComposerIntent()).toBeNull();
});

test('a report of another chat opens no panel', () => {
  const { chat, store } = begin();
  chat.setWatchedChatForStreamRecovery(CHAT);
  emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: 6, mid: '1' });
  // The panel itself decides whether it opens for an answer.
  emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, mid: '1', byAnswer: true });
  expect(store.getState().reportPreviewVisable).toBe(false);
  emitCrossPlatformEvent('chat:reportPreviewOpen', { chatId: CHAT, mid: '2' });
  expect(store.getState()).toMatchObject({ reportPreviewVisable: true, reportPreviewMid: '2' });
});

test.each([
  ['hidden', undefined, ['买家 找到 1000000 家客户。 | a | b | |---|---| 哈哈哈哈。']],
  [
    'hidden',
    { close: true, reason: 'server_draining' },
    ['买家 找到 1000000 家客户。 | a | b | |---|---| 哈哈哈哈。'],
  ],
  ['visible', undefined, []],
])(
  'in a %s window, interrupted by %j, a finished answer shows the notifications %j',
  async (visibility, closingFrame, expected) => {
    const shown: string[] = [];
    class FakeNotification extends EventTarget {
      static readonly permission = 'granted';
      constructor(_: string, { body = '' }: NotificationOptions) {
        super();
        shown.push(body.replace('\n', ' '));
      }
    }
    vi.stubGlobal('Notification', FakeNotification);
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility as DocumentVisibilityState);
    rememberChatTitle(CHAT, '买家');
    if (closingFrame) fake.service.faults = [{ cutAfter: 9, closingFrame }];
    const { session } = begin();
    send(session);
    await vi.advanceTimersByTimeAsync(8000);
    expect(shown).toEqual(expected);
    vi.unstubAllGlobals();
  },
);
