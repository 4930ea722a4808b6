import { beforeEach, expect, test, vi } from 'vitest';
import { testService } from '../../../service/testing';
import { ACCOUNTS } from '../../../service/account/seed';
import { frozenClock } from '../../../service/core/clock';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import type { ChatMessage, InterruptResumeValue } from './types';
import { ChatSession } from './chat-session';
// Otherwise imported with the first answer, for which fake timers do not wait.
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
/** What the stored messages and those on the screen have in common. */
const comparable = (messages: ChatMessage[]) =>
  messages.map(({ id, type, message, status = '' }) => ({ id, type, message, status }));

const choose = ({ interrupts }: ChatMessage, value: number): InterruptResumeValue => ({
  type: 'selection',
  value,
  approval_id: interrupts?.[0]?.approval_id ?? '',
  remember_today: false,
  resume_at: String(value),
});

/** Long enough for the first attempt to resume a broken connection. */
const nextStep = () => vi.advanceTimersByTimeAsync(310);

const WAITING = '1700000000000';
/** Sends a message in a new chat. */
async function begin(message: string, more = {}, session = new ChatSession()) {
  const { id: chatId } = await ask<{ id: number }>('/chats', { name: '新对话' });
  session.setAccount(account);
  session.messages.write(chatId, [{ id: WAITING, type: 'USER', message, waiting: true }]);
  void session.streams.startGlobalSSEStream({
    ...account,
    chatId,
    message,
    waitingMessageId: WAITING,
    ...more,
  });
  const readAnswer = () => session.messages.read(chatId)[1];
  const expectStored = async () => {
    const stored = await ask<ChatMessage[]>(`/chats/${chatId}/messages`);
    expect(comparable(session.messages.read(chatId))).toEqual(comparable(stored));
    expect(session.states.getSSEState(chatId)).toEqual(IDLE_STREAM_STATE);
  };
  /** Shows the choice in the question at once, and sends it. */
  const answerQuestion = (resume_value: InterruptResumeValue) => {
    const asked = readAnswer() as ChatMessage;
    const answered = { ...asked, interrupts: [{ ...asked.interrupts?.[0], resume_value }] };
    session.messages.change(chatId, (messages) => messages.with(1, answered));
    void session.streams.startGlobalSSEStream({
      ...account,
      chatId,
      message: String(resume_value.value),
      message_id: asked.id,
      resume_value,
    });
  };
  return { session, chatId, readAnswer, expectStored, answerQuestion };
}

/** Only the run of an agent searches for companies without first asking whether to pay. */
const AGENT_RUN = { execution_source: 'agent_manual' };

test.each([
  ['帮我找德国的灯具进口商', 1, AGENT_RUN],
  ['写一篇很长的指南', 40, {}],
  ['写封开发信给 Nordwind', 7, {}],
])(
  'the answer to "%s" equals the stored one, although every connection breaks after %i frames',
  async (message, cutAfter, more) => {
    const removeFault = service.faults.add({ path: '/chats/:id/messages', method: 'POST', cutAfter });
    const { session, chatId, readAnswer, expectStored } = await begin(message, more);
    let longest = '';
    for (let step = 0; step < 5000 && session.states.isBusy(chatId); step++) {
      await nextStep();
      const shown = readAnswer()?.message ?? '';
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
    // "true" resumes an answer.
    const isMessage = new URL(new Request(...sent).url).searchParams.get('check') === 'false';
    if (isMessage) await fetch(...sent);
    return fetch(...sent);
  };
  const { session, chatId, expectStored } = await begin('写封开发信给 Nordwind');
  for (let step = 0; step < 500 && session.states.isBusy(chatId); step++) await nextStep();
  await expectStored();
  expect(session.messages.read(chatId)).toHaveLength(2);
});

test('many parallel answers leave connections for other requests; all are complete, the visible one without pauses', async () => {
  // Otherwise each answer would be complete before the next one begins.
  Object.assign(service.clock, frozenClock({ at: service.clock.now(), hold: true }));
  const answersContinue = () => {
    service.clock.advance(310);
    return nextStep();
  };
  const visible = await begin('写一篇很长的指南');
  const { session } = visible;
  session.poll.watch(visible.chatId);
  const chats = [visible];
  // A message that is still being sent keeps its connection.
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', slow: 8000, times: 1 });
  for (let nth = 1; nth < 7; nth++) {
    chats.push(await begin(`写一篇很长的指南 ${nth}`, {}, session));
    await answersContinue();
  }
  const isBusy = ({ chatId }: typeof visible) => session.states.isBusy(chatId);
  const isOpen = ({ chatId }: typeof visible) => session.streams.isOpen(chatId);
  let mostOpen = 0;
  for (let step = 0; step < 5000 && chats.some(isBusy); step++) {
    await answersContinue();
    mostOpen = Math.max(mostOpen, chats.filter(isOpen).length);
    if (isBusy(visible)) expect(isOpen(visible)).toBe(true);
  }
  expect(mostOpen).toBeLessThan(6);
  await vi.advanceTimersByTimeAsync(1000);
  for (const { expectStored } of chats) await expectStored();
});

test('emits the events of an answer that ended while the service was unreachable', async () => {
  const events: string[] = [];
  const stop = subscribeCrossPlatformEvents({
    'chat:streamDone': ({ chatId: ended }) => void events.push(`done ${ended}`),
    'customer:refreshCompanies': () => void events.push('companies'),
    credit_done: () => void events.push('credit'),
  });
  const stopCutting = service.faults.add({ path: '/chats/:id/messages', method: 'POST', cutAfter: 7 });
  const { session, chatId, expectStored } = await begin('帮我找德国的灯具进口商', AGENT_RUN);
  await vi.advanceTimersByTimeAsync(50);
  stopCutting();
  const removeFault = service.faults.add({ path: '/*', offline: true });
  await vi.advanceTimersByTimeAsync(1000);
  service.clock.advance(60_000);
  events.length = 0;
  removeFault();
  await vi.advanceTimersByTimeAsync(30_000);
  await expectStored();
  expect(events).toEqual([`done ${chatId}`, 'companies', 'credit']);
  session.setAccount(null);
  stop();
});

test('an approval that cannot be paid is asked again; once paid, the answer continues in its message', async () => {
  const { session, chatId, readAnswer, expectStored, answerQuestion } = await begin(
    '对 Nordwind Leuchten GmbH 做背调',
  );
  await vi.advanceTimersByTimeAsync(2000);
  const asked = readAnswer() as ChatMessage;
  const approval = choose(asked, 0);
  service.faults.add({ path: '/chats/:id/messages', method: 'POST', status: 402, code: 40001, times: 1 });
  answerQuestion(approval);
  await vi.advanceTimersByTimeAsync(3000);
  const { approval_id } = approval;
  expect(findComposerInterrupt(session.messages.read(chatId))?.payload).toMatchObject({ approval_id });

  answerQuestion(approval);
  await vi.advanceTimersByTimeAsync(3000);
  expect(findComposerInterrupt(session.messages.read(chatId))).toBeNull();
  const continued = readAnswer();
  expect(continued).toMatchObject({ id: asked.id, interrupts: [{ resume_value: approval }] });
  expect(continued?.message).not.toBe('');
  await expectStored();
});

test('a question answered in another window keeps that answer', async () => {
  const { chatId, readAnswer, answerQuestion } = await begin('对 Nordwind Leuchten GmbH 做背调');
  await vi.advanceTimersByTimeAsync(2000);
  const asked = readAnswer() as ChatMessage;
  const answerElsewhere = choose(asked, 0);
  const body = { message_id: asked.id, resume_value: answerElsewhere };
  await request(`/chats/${chatId}/messages?check=false`, body);
  answerQuestion(choose(asked, 1));
  await vi.advanceTimersByTimeAsync(200);
  expect(readAnswer()?.interrupts).toMatchObject([{ resume_value: answerElsewhere }]);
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
