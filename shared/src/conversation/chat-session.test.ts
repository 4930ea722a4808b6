import { beforeEach, expect, test, vi } from 'vitest';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import type { ChatSession } from './chat-session';
import { IDLE_STREAM_STATE } from './stream-state';
import {
  ACCOUNT,
  ANSWER,
  CHAT,
  FULL_ANSWER,
  open,
  installFakeSearch,
  SCRIPT,
  send,
  texts,
} from './testing/fake-search';
import type { ChatMessage, InterruptResumeValue } from './types';

const fake = installFakeSearch();
const RESUMED: InterruptResumeValue = {
  type: 'selection',
  value: 0,
  approval_id: null,
  remember_today: false,
  resume_at: '2026-01-05T08:00:00.000Z',
};

/** Advances the time and checks that the visible text is never duplicated, garbled or shortened. */
async function watchUntil(session: ChatSession, ms: number): Promise<void> {
  let longest = 0;
  for (let passed = 0; passed < ms; passed += 50) {
    await vi.advanceTimersByTimeAsync(50);
    const shown = session.messages.find(CHAT, ANSWER)?.message ?? '';
    expect(FULL_ANSWER.startsWith(shown), `after ${passed} ms: ${shown}`).toBe(true);
    expect(shown.length).toBeGreaterThanOrEqual(longest);
    longest = shown.length;
  }
}
function expectStored(session: ChatSession): void {
  expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
  expect(fake.service.messages.at(-1)?.message).toBe(FULL_ANSWER);
  expect(session.states.getSSEState(CHAT)).toEqual(IDLE_STREAM_STATE);
}

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});

test('a sent message is stored and its answer shown while it arrives', async () => {
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(220);
  expect(session.messages.find(CHAT, ANSWER)?.message).toContain('1000');
  expect(session.states.getSSEState(CHAT)).toMatchObject({ isGenerating: true, currentMid: ANSWER });
  await watchUntil(session, 2000);
  expectStored(session);
  expect(fake.service.count('GET stream-status')).toBe(0);
});

const frames = SCRIPT.map((_, index) => index);
const everyCut = frames.flatMap((cutAfter) => [[{ cutAfter }], [{ cutAfter, endsSilently: true }]]);
test.each([
  ...everyCut,
  ...frames.map((swapAt) => [{ swapAt }]),
  [{ repeat: true }],
  [{ cutAfter: 4 }, { cutAfter: 3 }, { cutAfter: 0 }, { repeat: true, cutAfter: 2 }],
  [{ cutAfter: 2 }, { overlaps: true }],
])('the answer is complete after %j', async (...faults) => {
  fake.service.faults = faults;
  const session = open();
  send(session);
  await watchUntil(session, 8000);
  expectStored(session);
});

test('no words appear twice if an answer continues on a new connection while the old one still delivers', async () => {
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(150);
  session.streams.close(CHAT);
  void session.recovery.recoverChatStream(CHAT);
  await watchUntil(session, 2000);
  expectStored(session);
});

test('a confirmed message does not count as unsent after an interruption, even if the local clock is an hour ahead', async () => {
  const { service } = fake;
  const created_at = new Date(Date.now() - 3_600_000).toISOString();
  const [question, ...answer] = SCRIPT;
  service.script = [{ ...question, v: { ...(question?.v as object), created_at } }, ...answer];
  service.faults = [{ cutAfter: 1 }];
  const session = open();
  send(session);
  await watchUntil(session, 8000);
  expectStored(session);
});

const NOTHING_RUNS = { done: true, stream_active: false };
test.each([
  {},
  { cutAfter: 4 },
  { cutAfter: frames.length },
  { cutAfter: frames.length - 1, closingFrame: NOTHING_RUNS },
])('an answer that the service stores with a delay stays complete (%j)', async (fault) => {
  fake.service.faults = [fault];
  fake.service.lateCopies = ['missing', 'half'];
  const session = open();
  send(session);
  await watchUntil(session, 20_000);
  expect(fake.service.lateCopies).toEqual([]);
  expectStored(session);
});

test('an answer is complete after a restart, even if the service has not stored all of it yet', async () => {
  const earlier = open();
  send(earlier);
  await vi.advanceTimersByTimeAsync(400);
  earlier.suspend();
  fake.service.lateCopies = ['half'];
  const session = open();
  session.poll.watch(CHAT);
  await session.loader.get(CHAT);
  await vi.advanceTimersByTimeAsync(8000);
  expect(fake.service.lateCopies).toEqual([]);
  expectStored(session);
});

test('an answer whose connection was closed early while the session was lost is complete after signing in again', async () => {
  fake.service.faults = [{ cutAfter: 8, closingFrame: { close: true } }];
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(100);
  session.setAccount(null);
  await vi.advanceTimersByTimeAsync(1000);
  session.setAccount(ACCOUNT);
  await watchUntil(session, 8000);
  expectStored(session);
});

test('an answer whose connection was closed early counts as running although its status cannot be read at first', async () => {
  const { service } = fake;
  service.frameInterval = 500;
  service.faults = [{ cutAfter: 4, closingFrame: { close: true } }];
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(100);
  globalThis.fetch = vi.fn(service.fetch).mockResolvedValueOnce(Response.json({}, { status: 502 }));
  await vi.advanceTimersByTimeAsync(4000);
  expect(service.isActive).toBe(true);
  expect(session.states.isBusy(CHAT)).toBe(true);
  await vi.advanceTimersByTimeAsync(6000);
  expectStored(session);
});

test('a report is complete although its connection breaks twice', async () => {
  const { service } = fake;
  const chapters = ['一', '二', '三', '四', '五', '六', '七', '八'];
  const report = chapters.map((v) => ({ type: 'rc', mid: ANSWER, v }));
  service.script = [...SCRIPT.slice(0, 2), ...report, { done: true, mid: ANSWER }];
  service.faults = [{ cutAfter: 4 }, { cutAfter: 3 }];
  service.frameInterval = 200;
  const session = open();
  const shownReport = () => session.messages.find(CHAT, ANSWER)?.report_preview_markdown ?? '';
  send(session);
  for (let passed = 0; passed < 4000; passed += 50) {
    await vi.advanceTimersByTimeAsync(50);
    expect(chapters.join('').startsWith(shownReport()), `after ${passed} ms: ${shownReport()}`).toBe(true);
  }
  expect(shownReport()).toBe(chapters.join(''));
});

test('an answer that was not streamed is read completely, even if it is not stored yet at first', async () => {
  fake.service.faults = [{ cutAfter: 0 }];
  fake.service.frameInterval = 1;
  fake.service.lateCopies = ['half'];
  const session = open();
  send(session);
  await watchUntil(session, 8000);
  expectStored(session);
});

test('the answer after one that was not streamed stays complete too', async () => {
  const { service } = fake;
  service.faults = [{ cutAfter: 0 }];
  service.frameInterval = 1;
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(1200);
  service.storeAnswer();
  // The next question and answer have the ids 201 and 202.
  service.script = JSON.parse(JSON.stringify(SCRIPT).replaceAll(/"(id|mid)":10/g, '"$1":20'));
  service.lateCopies = ['missing', 'missing', 'missing'];
  send(session);
  await vi.advanceTimersByTimeAsync(4000);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test('an answer stored with a delay stays complete if its connection broke after the last text', async () => {
  const { service } = fake;
  const words = SCRIPT.slice(0, -1);
  const withoutText = Array.from({ length: 20 }, () => ({ type: 'bind', mid: ANSWER }));
  service.script = [...words, ...withoutText, { done: true }];
  service.faults = [{ cutAfter: words.length }];
  service.lateCopies = ['missing'];
  const session = open();
  send(session);
  await watchUntil(session, 20_000);
  expectStored(session);
});

test('an error before there is an answer is shown', async () => {
  fake.service.script = [...SCRIPT.slice(0, 1), { type: 'e', v: '服务繁忙，请稍后重试' }, { done: true }];
  send(open());
  await vi.advanceTimersByTimeAsync(200);
  expect(Toast.getState().message?.text1).toBe('服务繁忙，请稍后重试');
});

test.each([false, true])(
  'the answer is complete although a part of it is read before its first frame (continues an answer: %s)',
  async (isContinuation) => {
    const { service } = fake;
    service.answerDelay = 200;
    const session = open();
    if (isContinuation) {
      const pending: ChatMessage = { id: ANSWER, type: 'SYSTEM', message: '', interrupts: [{}] };
      service.stored = [pending];
      service.script = SCRIPT.filter(({ type }) => type !== 'query_message' && type !== 'response_message');
      session.messages.write(CHAT, [pending]);
      const answer = { message: '0', message_id: ANSWER, resume_value: RESUMED };
      void session.streams.startGlobalSSEStream({ ...ACCOUNT, chatId: CHAT, ...answer });
    } else send(session);
    await vi.advanceTimersByTimeAsync(150);
    await session.loader.refresh(CHAT);
    await vi.advanceTimersByTimeAsync(100);
    await watchUntil(session, 2000);
    expectStored(session);
  },
);

test('an answer behind a dead connection is resumed within a minute', async () => {
  const { service } = fake;
  service.frameInterval = 8000;
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(20_000);
  service.isStalled = true;
  await vi.advanceTimersByTimeAsync(8000);
  service.isStalled = false;
  await vi.advanceTimersByTimeAsync(60_500);
  expect(service.isActive).toBe(true);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test('an answer that is never stored is removed after a minute', async () => {
  const session = open();
  session.messages.write(CHAT, [{ id: ANSWER, type: 'SYSTEM', message: '答' }]);
  session.loader.awaitStoredAnswer(CHAT, ANSWER);
  expect(await session.loader.refresh(CHAT)).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(61_000);
  expect(await session.loader.refresh(CHAT)).toEqual([]);
});

test('a stopped answer keeps its text until the service has stored it', async () => {
  const session = open();
  const stopped: ChatMessage = { id: ANSWER, type: 'CANCELLED', message: '找到很多客户' };
  session.messages.write(CHAT, [stopped]);
  fake.service.stored = [{ ...stopped, message: '找到' }];
  session.loader.awaitStoredAnswer(CHAT, ANSWER);
  expect(await session.loader.refresh(CHAT)).toMatchObject([stopped]);
});

test('a failed answer shows its error at once, even if more text was received', async () => {
  const session = open();
  session.messages.write(CHAT, [{ id: ANSWER, type: 'SYSTEM', message: '找到很多客户' }]);
  fake.service.stored = [{ id: ANSWER, type: 'ERROR', message: '出错了' }];
  session.loader.awaitStoredAnswer(CHAT, ANSWER);
  expect(await session.loader.refresh(CHAT)).toMatchObject([{ type: 'ERROR', message: '出错了' }]);
});

const restarts = frames.flatMap((at) =>
  ['the snapshot', 'the stored messages', 'the stream'].map((first) => [at, first] as const),
);
test.each(restarts)(
  'the answer is complete after a restart at frame %i if %s is received first',
  async (at, first) => {
    const { service } = fake;
    service.offersSnapshot = first === 'the snapshot';
    const before = open();
    send(before);
    await vi.advanceTimersByTimeAsync(at * service.frameInterval + 5);
    before.suspend();

    const session = open();
    if (first === 'the stored messages') await session.loader.refresh(CHAT);
    session.poll.watch(CHAT);
    await session.loader.get(CHAT);
    await watchUntil(session, 6000);
    expectStored(session);
  },
);

const progress = Array.from({ length: 15 }, () => ({ type: 'i', mid: ANSWER, v: '检索' }));
const TEXT_AT_END = [
  SCRIPT[0]!,
  { type: 'response_message', v: { id: ANSWER, type: 'SYSTEM', message: '', status: '' } },
  ...progress,
  { type: 'f', mid: ANSWER, v: FULL_ANSWER },
  { done: true, mid: ANSWER },
];
test.each([
  ['piece by piece', SCRIPT],
  ['between the last two polls', TEXT_AT_END],
])(
  "a colleague's answer, which cannot be streamed, is complete after its end if it is written %s",
  async (_, script) => {
    const { service } = fake;
    service.script = script;
    // The last frames are sent between two polls.
    service.frameInterval = 740;
    service.offersSnapshot = false;
    const colleague = open();
    send(colleague);
    await vi.advanceTimersByTimeAsync(100);
    colleague.suspend();

    service.faults = frames.map(() => ({ status: 404 }));
    const session = open();
    // The status of the previously visible chat arrives just before the answer ends.
    globalThis.fetch = vi.fn(service.fetch).mockImplementationOnce(async () => {
      await pause(13_000);
      return Response.json({ data: { active: false } });
    });
    session.poll.watch(6);
    session.poll.watch(CHAT);
    await session.loader.get(CHAT);
    await vi.advanceTimersByTimeAsync(service.frameInterval * script.length + 6000);
    expectStored(session);
  },
);

test('the answer is complete after the service was down for two minutes', async () => {
  fake.service.faults = [{ cutAfter: 10 }];
  const session = open();
  session.poll.watch(CHAT);
  send(session);
  await vi.advanceTimersByTimeAsync(150);
  fake.service.isDown = true;
  await watchUntil(session, 120_000);
  // The user can send the next message.
  expect(session.states.isBusy(CHAT)).toBe(false);
  fake.service.isDown = false;
  await watchUntil(session, 31_000);
  expectStored(session);
});

test.each([100, 200, 300])(
  'the answer is complete if the service is unreachable for a minute after %i ms',
  async (at) => {
    const session = open();
    send(session);
    await vi.advanceTimersByTimeAsync(at);
    fake.service.isOffline = true;
    await watchUntil(session, 60_000);
    expect(fake.service.requests.length).toBeLessThan(25);
    fake.service.isOffline = false;
    await watchUntil(session, 31_000);
    expectStored(session);
  },
);
