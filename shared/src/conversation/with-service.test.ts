import { beforeEach, expect, test, vi } from 'vitest';
import { testService } from '../../../service/testing';
import { ACCOUNTS } from '../../../service/account/seed';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import type { ChatMessage, InterruptResumeValue } from './types';
import { ChatSession } from './chat-session';
// Loaded with the first answer; here it would arrive between two ticks of the fake timers.
import './stream/connection-module';
import { findComposerInterrupt } from './interrupts';
import { IDLE_STREAM_STATE } from './stream-state';

const service = testService({ as: 'complete' });
const account = { accessToken: '', userId: ACCOUNTS.complete.user_id };
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  account.accessToken = localStorage.getItem('sw.auth.access_token') ?? '';
});

const request = (path: string, body?: unknown): Promise<Response> => {
  const headers = { authorization: `Bearer ${account.accessToken}`, 'content-type': 'application/json' };
  const init = body ? { method: 'POST', headers, body: JSON.stringify(body) } : { headers };
  return service.fetch(new Request(`http://service.test/w/test/web${path}`, init));
};
const ask = async <Data>(path: string, body?: unknown): Promise<Data> =>
  ((await (await request(path, body)).json()) as { data: Data }).data;
const wordsOf = (messages: ChatMessage[]) =>
  messages.map(({ id, type, message, status = '' }) => ({ id, type, message, status }));

const WAITING = '1700000000000';
async function begin(message: string, more = {}) {
  const { id: chatId } = await ask<{ id: number }>('/chats', { name: '新对话' });
  const session = new ChatSession();
  session.setAccount(account);
  session.messages.write(chatId, [{ id: WAITING, type: 'USER', message, waiting: true }]);
  void session.streams.startGlobalSSEStream({
    ...account,
    chatId,
    message,
    waitingMessageId: WAITING,
    ...more,
  });
  const expectStored = async () => {
    const stored = await ask<ChatMessage[]>(`/chats/${chatId}/messages`);
    expect(wordsOf(session.messages.read(chatId))).toEqual(wordsOf(stored));
    expect(session.states.getSSEState(chatId)).toEqual(IDLE_STREAM_STATE);
  };
  return { session, chatId, expectStored };
}

test.each([
  ['帮我找德国的灯具进口商', 1],
  ['写一篇很长的指南', 40],
  ['写封开发信给 Nordwind', 7],
])(
  'the answer to "%s" equals the stored one, although every connection breaks after %i frames',
  async (message, cutAfter) => {
    const removeFault = service.faults.add({ path: '/chats/:id/messages', method: 'POST', cutAfter });
    const { session, chatId, expectStored } = await begin(message, { execution_source: 'agent_manual' });
    let longest = '';
    for (let step = 0; step < 5000 && session.states.isBusy(chatId); step++) {
      await vi.advanceTimersByTimeAsync(310);
      const shown = session.messages.read(chatId)[1]?.message ?? '';
      expect(shown.startsWith(longest)).toBe(true);
      longest = shown;
    }
    removeFault();
    await vi.advanceTimersByTimeAsync(1000);
    expect(longest).not.toBe('');
    await expectStored();
  },
);

test('a message that the browser sends twice is answered once', async () => {
  const { fetch } = globalThis;
  globalThis.fetch = async (...sent) => {
    if (new Request(...sent).url.endsWith('check=false')) await fetch(...sent);
    return fetch(...sent);
  };
  const { session, chatId, expectStored } = await begin('写封开发信给 Nordwind');
  for (let step = 0; step < 500 && session.states.isBusy(chatId); step++)
    await vi.advanceTimersByTimeAsync(310);
  await expectStored();
  expect(session.messages.read(chatId)).toHaveLength(2);
});

test('many parallel answers leave connections for other requests, and are complete', async () => {
  const { session, chatId: first } = await begin('写一篇很长的指南');
  session.poll.watch(first);
  const chats = [first];
  for (let nth = 1; nth < 7; nth++) {
    const { id: chatId } = await ask<{ id: number }>('/chats', { name: '新对话' });
    const message = `写一篇很长的指南 ${nth}`;
    session.messages.write(chatId, [{ id: WAITING, type: 'USER', message, waiting: true }]);
    void session.streams.startGlobalSSEStream({ ...account, chatId, message, waitingMessageId: WAITING });
    chats.push(chatId);
    await vi.advanceTimersByTimeAsync(310);
  }
  let most = 0;
  for (let step = 0; step < 5000 && chats.some(session.states.isBusy); step++) {
    await vi.advanceTimersByTimeAsync(310);
    most = Math.max(most, chats.filter(session.streams.isOpen).length);
    if (session.states.isBusy(first)) expect(session.streams.isOpen(first)).toBe(true);
  }
  expect(most).toBeLessThan(6);
  await vi.advanceTimersByTimeAsync(1000);
  for (const chatId of chats) {
    const stored = await ask<ChatMessage[]>(`/chats/${chatId}/messages`);
    expect(wordsOf(session.messages.read(chatId))).toEqual(wordsOf(stored));
  }
});

test('emits the events of an answer that ended while the service was unreachable', async () => {
  const events: string[] = [];
  const stop = subscribeCrossPlatformEvents({
    'chat:streamDone': ({ chatId: ended }) => void events.push(`done ${ended}`),
    'customer:refreshCompanies': () => void events.push('companies'),
  });
  const cut = service.faults.add({ path: '/chats/:id/messages', method: 'POST', cutAfter: 7 });
  const { session, chatId, expectStored } = await begin('帮我找德国的灯具进口商');
  await vi.advanceTimersByTimeAsync(50);
  cut();
  const removeFault = service.faults.add({ path: '/*', offline: true });
  await vi.advanceTimersByTimeAsync(1000);
  service.clock.advance(60_000);
  events.length = 0;
  removeFault();
  await vi.advanceTimersByTimeAsync(30_000);
  await expectStored();
  expect(events).toEqual([`done ${chatId}`, 'companies']);
  session.setAccount(null);
  stop();
});

test('an approval that cannot be paid is asked again; once paid, the answer continues in its message', async () => {
  const { session, chatId, expectStored } = await begin('对 Nordwind Leuchten GmbH 做背调');
  await vi.advanceTimersByTimeAsync(2000);
  const answer = () => session.messages.read(chatId)[1] as ChatMessage;
  const { id: message_id, interrupts } = answer();
  const approval_id = interrupts?.[0]?.approval_id ?? '';
  const resume_value: InterruptResumeValue = {
    type: 'selection',
    value: 0,
    approval_id,
    remember_today: false,
    resume_at: '',
  };
  const approve = async () => {
    // The card shows the choice at once.
    const chosen = { ...answer(), interrupts: [{ ...interrupts?.[0], resume_value }] };
    session.messages.change(chatId, (messages) => messages.with(1, chosen));
    void session.streams.startGlobalSSEStream({ ...account, chatId, message: '0', message_id, resume_value });
    await vi.advanceTimersByTimeAsync(3000);
  };
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, times: 1 });
  await approve();
  expect(findComposerInterrupt(session.messages.read(chatId))?.payload).toMatchObject({ approval_id });

  await approve();
  expect(findComposerInterrupt(session.messages.read(chatId))).toBeNull();
  expect(answer()).toMatchObject({ id: message_id, interrupts: [{ resume_value }] });
  expect(answer().message).not.toBe('');
  await expectStored();
});

test('a question answered in another window keeps that answer', async () => {
  const { session, chatId } = await begin('对 Nordwind Leuchten GmbH 做背调');
  await vi.advanceTimersByTimeAsync(2000);
  const answer = session.messages.read(chatId)[1] as ChatMessage;
  const { id: message_id, interrupts: [asked] = [] } = answer;
  const choose = (value: number): InterruptResumeValue => ({
    type: 'selection',
    value,
    approval_id: asked?.approval_id ?? '',
    remember_today: false,
    resume_at: String(value),
  });
  await request(`/chats/${chatId}/messages?check=false`, { message_id, resume_value: choose(0) });
  const declined = { ...answer, interrupts: [{ ...asked, resume_value: choose(1) }] };
  session.messages.change(chatId, (messages) => messages.with(1, declined));
  void session.streams.startGlobalSSEStream({
    ...account,
    chatId,
    message: '1',
    message_id,
    resume_value: choose(1),
  });
  await vi.advanceTimersByTimeAsync(200);
  expect(session.messages.read(chatId)[1]?.interrupts).toMatchObject([{ resume_value: choose(0) }]);
});

test('notifies the user in a hidden window that the assistant is waiting for an answer', async () => {
  const shown: string[] = [];
  class FakeNotification extends EventTarget {
    static readonly permission = 'granted';
    constructor(_: string, { body = '' }: NotificationOptions) {
      super();
      shown.push(body);
    }
  }
  vi.stubGlobal('Notification', FakeNotification);
  const hidden = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  await begin('请先问我几个问题');
  await vi.waitFor(() => expect(shown).toEqual([expect.stringMatching(/等你回答：./)]));
  hidden.mockRestore();
  vi.unstubAllGlobals();
});
