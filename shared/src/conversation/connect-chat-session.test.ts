import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { emitCrossPlatformEvent } from '@/platform/events';
import { begin, storedCopies, userMessages } from './testing/connected-session';
import { ANSWER, CHAT, FULL_ANSWER, installFakeSearch, send } from './testing/fake-search';
import type { ChatMessage } from './types';

const fake = installFakeSearch();
beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

test('loads messages sent from a phone when the user returns', async () => {
  const { chat } = begin();
  fake.service.stored = userMessages(3);
  await chat.getMessages(CHAT);
  chat.setWatchedChatForStreamRecovery(CHAT);
  fake.service.stored = userMessages(5);
  await vi.advanceTimersByTimeAsync(4000);
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(3);
  window.dispatchEvent(new Event('focus'));
  await vi.advanceTimersByTimeAsync(10);
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(5);
});

test('another user finds no messages and no stored copies of the previous one', async () => {
  const { session, chat, signIn } = begin();
  send(session);
  await vi.advanceTimersByTimeAsync(3000);
  expect(storedCopies()).toHaveLength(1);
  signIn('u1');
  expect(chat.getMessagesFromMemory(CHAT)).toHaveLength(2);
  chat.setWatchedChatForStreamRecovery(CHAT);
  await vi.advanceTimersByTimeAsync(10);
  // The session is lost, without a sign-out.
  session.setAccount(null);
  const count = fake.service.requests.length;
  signIn('u2');
  await vi.advanceTimersByTimeAsync(10);
  expect(fake.service.requests.slice(count)).toEqual([]);
  expect(chat.getMessagesFromMemory(CHAT)).toEqual([]);
  expect(storedCopies()).toEqual([]);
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

test('signing out removes the copies of chats, also of those still loading, but no unsent questions', async () => {
  const { session, signIn } = begin();
  const failed: ChatMessage = { id: 9, type: 'USER', message: '没有发出', failed: true };
  const save = () => session.stored.saveMessagesToStorage(CHAT, [...userMessages(3), failed]);
  await save();
  localStorage.setItem(`sw.chat.chat_card_sidebar_v2_${CHAT}`, '{"value":{"tabs":[{"label":"德国进口商"}]}}');
  expect(storedCopies()).toHaveLength(1);
  window.dispatchEvent(new Event('UzoLogout'));
  // Until the session is removed, its user is still reported.
  signIn('u1');
  await save();
  await vi.advanceTimersByTimeAsync(10);
  expect(storedCopies()).toEqual([]);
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
    await vi.advanceTimersByTimeAsync(60_000);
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
  expect(storedCopies()).toHaveLength(1);
  emitCrossPlatformEvent('chat:deleted', { chatId: CHAT });
  await vi.advanceTimersByTimeAsync(5000);
  expect(session.states.isBusy(CHAT)).toBe(false);
  expect(chat.getMessagesFromMemory(CHAT)).toEqual([]);
  expect(storedCopies()).toEqual([]);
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
