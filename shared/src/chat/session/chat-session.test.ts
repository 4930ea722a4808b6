import { beforeEach, expect, test, vi } from 'vitest';
import type { ChatMessage } from '../types';
import { ChatSession } from './chat-session';
import { IDLE_STREAM_STATE } from './stream-state';
import { PlayedService, playService, type Fault } from './testing/played-service';

const ACCOUNT = { accessToken: 'token', userId: 'u1' };
const CHAT = 5;
const ANSWER = 102;
const PIECES = [
  '找到 ',
  '10',
  '00',
  '000 家',
  '客户。',
  '\n\n| a | b |\n|',
  '---',
  '|',
  '---',
  '|\n',
  '哈哈',
  '哈哈',
  '。',
];

const SCRIPT = [
  { type: 'query_message', v: { id: 101, chat_id: CHAT, type: 'USER', message: '找客户' } },
  {
    type: 'response_message',
    v: { id: ANSWER, chat_id: CHAT, type: 'SYSTEM', message: '', status: '', thinking: true },
  },
  ...['理解', '需求\n---\n', '检索\n---\n'].map((v) => ({ type: 'i', mid: ANSWER, v })),
  ...PIECES.map((v) => ({ type: 'f', mid: ANSWER, v })),
  { done: true, mid: ANSWER, intent: ['acquisition'] },
];

/** The service's own account of what it has said, independent of the client's rules. */
function record(messages: ChatMessage[], frames: Record<string, unknown>[]): ChatMessage[] {
  const list = [...messages];
  for (const { type, v, done } of frames) {
    if (type === 'query_message' || type === 'response_message') list.push({ ...(v as ChatMessage) });
    const answer = list.at(-1);
    if (type === 'f' && answer) answer.message += v as string;
    if (type === 'i' && answer) answer.status += v as string;
    if (done && answer) answer.thinking = false;
  }
  return list;
}

const played = playService(() => {
  const service = new PlayedService(record);
  service.script = SCRIPT;
  return service;
});

const WAITING = '1700000000000';
function send(session: ChatSession): void {
  session.messages.change(CHAT, (messages) => [
    ...messages,
    {
      id: WAITING,
      chat_id: CHAT,
      type: 'USER',
      message: '找客户',
      waiting: true,
      created_at: new Date().toISOString(),
    },
  ]);
  void session.streams.start({ ...ACCOUNT, chatId: CHAT, message: '找客户', waitingMessageId: WAITING });
}
function open(): ChatSession {
  const session = new ChatSession();
  session.setAccount(ACCOUNT);
  return session;
}
const texts = (messages: ChatMessage[]) =>
  messages.map(({ id, message, status }) => [id, message, status || '']);
const finalAnswer = PIECES.join('');

/** Lets time pass and makes sure that what is shown on the way is never doubled, garbled or taken back. */
async function watchUntil(session: ChatSession, ms: number): Promise<void> {
  let longest = 0;
  for (let passed = 0; passed < ms; passed += 50) {
    await vi.advanceTimersByTimeAsync(50);
    const shown = session.messages.find(CHAT, ANSWER)?.message ?? '';
    expect(finalAnswer.startsWith(shown), `after ${passed} ms: ${shown}`).toBe(true);
    expect(shown.length).toBeGreaterThanOrEqual(longest);
    longest = shown.length;
  }
}
function expectStored(session: ChatSession): void {
  expect(texts(session.messages.read(CHAT))).toEqual(texts(played.service.messages));
  expect(played.service.messages.at(-1)?.message).toBe(finalAnswer);
  expect(session.states.get(CHAT)).toEqual(IDLE_STREAM_STATE);
  expect(session.snapshots.size).toBe(0);
}

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

test('a send becomes the stored question and its answer, shown as it arrives', async () => {
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(220);
  expect(session.messages.find(CHAT, ANSWER)?.message).toContain('1000');
  expect(session.states.get(CHAT)).toMatchObject({ isGenerating: true, currentMid: ANSWER });
  await watchUntil(session, 2000);
  expectStored(session);
  expect(played.service.count('GET stream-status')).toBe(0);
});

const frames = SCRIPT.map((_, at) => at);
const everyCut = frames.flatMap((cutAfter) => [[{ cutAfter }], [{ cutAfter, quietly: true }]]);
test.each([
  ...everyCut,
  ...frames.map((swapAt) => [{ swapAt }]),
  [{ repeat: true }],
  [{ cutAfter: 4 }, { cutAfter: 3 }, { cutAfter: 0 }, { repeat: true, cutAfter: 2 }],
])('the answer is whole after %j', async (...faults) => {
  played.service.faults = faults;
  const session = open();
  send(session);
  const swapsText = faults.some(({ swapAt = 0 }: Fault) => swapAt > 0);
  if (swapsText) await vi.advanceTimersByTimeAsync(8000);
  else await watchUntil(session, 8000);
  expectStored(session);
});

test.each(frames.flatMap((at) => [[at, true] as const, [at, false] as const]))(
  'the answer is whole after a restart at frame %i, with a snapshot: %s',
  async (at, offersSnapshot) => {
    played.service.offersSnapshot = offersSnapshot;
    const before = open();
    send(before);
    await vi.advanceTimersByTimeAsync(at * played.service.pace + 5);
    before.streams.release(CHAT);
    before.setAccount(null);

    const session = open();
    session.poll.watch(CHAT);
    await session.reads.get(CHAT);
    await watchUntil(session, 6000);
    expectStored(session);
  },
);

test.each([100, 200, 300])(
  'the answer is whole when the service is gone from %i ms on, for a minute',
  async (at) => {
    const session = open();
    send(session);
    await vi.advanceTimersByTimeAsync(at);
    played.service.isOffline = true;
    await watchUntil(session, 60_000);
    expect(played.service.asked.length).toBeLessThan(25);
    played.service.isOffline = false;
    await watchUntil(session, 31_000);
    expectStored(session);
  },
);
