import { act, render, screen } from '@testing-library/react';
import { memo, type ComponentType } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { clearHandoffSession, writeStoredSession } from '@/core/session/handoff-record';
import { rememberChatTitle } from '@/navigation/chat-titles';
import { ChatContext } from './chat-context';
import { begin, storedCopies, userMessages } from './testing/connected-session';
import { ANSWER, CHAT, FULL_ANSWER, open, installFakeSearch, send, texts } from './testing/fake-search';
import type { ChatMessage, MessageId } from './types';
import { useChatMessages, useStreamState } from './use-chat-messages';

const fake = installFakeSearch();
beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

const List = ({ Row }: { Row: ComponentType<{ message: ChatMessage }> }) =>
  useChatMessages(CHAT).map((message) => <Row key={message.id} message={message} />);

test('a growing answer re-renders only its own row', async () => {
  const { session, store } = begin();
  session.messages.write(CHAT, userMessages(50));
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
  fake.service.stored = userMessages(25);
  fake.service.pageSize = 10;
  expect(await chat.getMessages(CHAT)).toHaveLength(25);
  expect(fake.service.count('GET messages')).toBe(3);
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(27);
  const reads = fake.service.requests.filter(({ route }) => route === 'GET messages').slice(3);
  expect(reads.map(({ query }) => query.get('last_message_id'))).toEqual(['20']);
});

test('loads messages that could not be read after a restart once the service is back', async () => {
  const { session } = begin();
  fake.service.stored = userMessages(3);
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
  fake.service.stored = userMessages(5);
  await vi.advanceTimersByTimeAsync(40_000);
  expect(restarted.messages.read(CHAT)).toHaveLength(6);
  expect(restarted.messages.find(CHAT, 'w')).toMatchObject({ waiting: false, failed: true });
  restarted.suspend();
});

test('a failed page rejects the read and keeps the messages', async () => {
  const { session, chat } = begin();
  session.messages.write(CHAT, userMessages(3));
  fake.service.isOffline = true;
  await expect(chat.refreshMessagesFromServer(CHAT)).rejects.toThrow();
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(3);
});

test.each(['cleared', 'removed by a full storage'])(
  'an unsent message survives when the copies of chats are %s',
  async (how) => {
    const { session, chat } = begin();
    fake.service.faults = [{ status: 402, body: { code: 40001 } }];
    send(session);
    await vi.advanceTimersByTimeAsync(60_000);
    session.messages.write(CHAT + 1, userMessages(1));
    session.save(CHAT + 1);
    await vi.advanceTimersByTimeAsync(10);
    expect(storedCopies()).toHaveLength(2);
    if (how === 'cleared') await chat.clearAllCache();
    else for (const key of storedCopies()) localStorage.removeItem(key);
    expect(storedCopies()).toEqual([]);
    expect(chat.getMessagesFromMemory(CHAT)).toMatchObject([{ message: '找客户', failed: true }]);
    fake.service.stored = userMessages(2);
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
  expect(storedCopies()).toHaveLength(1);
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
  expect(storedCopies()).toEqual([]);
});

test("a view session keeps the user's own stored messages", async () => {
  const { session, signIn } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  const own = localStorage.getItem(storedCopies()[0] ?? '');
  beginViewSession('u2');
  signIn('u2');
  await session.stored.saveMessagesToStorage(CHAT, []);
  expect(localStorage.getItem(storedCopies()[0] ?? '')).toBe(own);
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
  'a stop ends the answer even if its connection is dead (the service is still answering: %s)',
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

test('a stop ends the answer at once while its connection is broken', async () => {
  fake.service.faults = [{ cutAfter: 5 }];
  const { session, chat } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(150);
  expect(session.streams.isOpen(CHAT)).toBe(false);
  expect(await chat.stopChatGeneration(CHAT)).toBe(true);
  await vi.advanceTimersByTimeAsync(100);
  expect(session.states.isBusy(CHAT)).toBe(false);
  expect(texts(chat.getMessagesFromMemory(CHAT))).toEqual(texts(fake.service.messages));
});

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
