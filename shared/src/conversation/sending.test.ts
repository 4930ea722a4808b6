import { beforeEach, expect, test, vi } from 'vitest';
import { pause } from '@/platform/pause';
import { Toast } from '@/platform/toast';
import type { ChatSession } from './chat-session';
import { asBeingSent } from './messages/unsent-messages';
import { IDLE_STREAM_STATE } from './stream-state';
import type { Fault } from './testing/fake-service';
import {
  ACCOUNT,
  ANSWER,
  CHAT,
  FULL_ANSWER,
  open,
  installFakeSearch,
  send,
  texts,
  WAITING,
} from './testing/fake-search';

const fake = installFakeSearch();
const notices = vi.spyOn(Toast, 'show');
beforeEach(() => {
  notices.mockClear();
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
});
const settled = () => vi.fn<(accepted: boolean) => void>();

const refusals: [string, Fault, notice: string, reason?: string][] = [
  [
    'has too few points',
    { status: 402, body: { code: 40001, description: '小鱼干不够了' } },
    '小鱼干不够了',
    '小鱼干不够了',
  ],
  [
    'has too few points (refused in English)',
    { status: 402, body: { code: 40001, error: 'no credit' } },
    '小鱼干不足，请充值',
    '小鱼干不足，请充值',
  ],
  [
    'has too few points (reported as a failure of the service)',
    { status: 500, body: { code: 40001, message: '小鱼干不够了' } },
    '小鱼干不够了',
    '小鱼干不够了',
  ],
  ['sends too long a text', { status: 400, body: { error: '消息过长' } }, '消息过长', '消息过长'],
  ['may not write here', { status: 403, body: { code: 20003 } }, '会话只读，无法完成该操作'],
];
test.each(refusals)('a message of a user who %s stays with the reason', async (_, fault, notice, refusal) => {
  fake.service.faults = [fault];
  const session = open();
  const onSettled = settled();
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(60_000);
  const [message] = session.messages.read(CHAT);
  expect(message).toMatchObject({ message: '找客户', waiting: false, failed: true });
  expect(message?.refusal).toBe(refusal);
  expect(session.states.getSSEState(CHAT)).toEqual(IDLE_STREAM_STATE);
  expect(fake.service.sent).toEqual(['找客户']);
  expect(notices.mock.calls.map(([toast]) => toast.text1)).toEqual([notice]);
  expect(onSettled.mock.calls).toEqual([[false]]);
  const [afterRestart] = await open().loader.get(CHAT);
  expect(afterRestart?.refusal).toBe(refusal);
});

test.each<[string, (session: ChatSession) => void]>([
  ['the page closed', ({ streams }) => streams.abandonUnsent()],
  ['the user signed out', (session) => session.signOut()],
])('a message that had not been sent when %s has failed, and can be sent at once', async (_, leave) => {
  const closing = open();
  closing.poll.watch(CHAT);
  // Before it is sent, the service is asked whether it is still answering.
  globalThis.fetch = () => new Promise(() => {});
  send(closing);
  await vi.advanceTimersByTimeAsync(300);
  leave(closing);
  await vi.advanceTimersByTimeAsync(0);
  globalThis.fetch = fake.service.fetch;

  const session = open();
  expect(await session.loader.get(CHAT)).toMatchObject([{ message: '找客户', failed: true }]);
  expect(await session.resend(CHAT, WAITING)).toBe(true);
  await vi.advanceTimersByTimeAsync(3000);
  expect(fake.service.sent).toEqual(['找客户']);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
});

test('a message that was on its way when the page closed is not sent again, even if the clock is put ahead', async () => {
  const { service } = fake;
  service.questionDelay = 5000;
  const closing = open();
  send(closing);
  await vi.advanceTimersByTimeAsync(300);
  closing.streams.abandonUnsent();
  closing.suspend();
  vi.setSystemTime(Date.now() + 3_600_000);
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(service.sent).toEqual(['找客户']);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test('a message that arrived before a restart is not sent again if the chat could not be read since', async () => {
  const { service } = fake;
  const earlier = open();
  service.faults = [{ cutAfter: 0 }];
  send(earlier);
  await vi.advanceTimersByTimeAsync(1);
  service.isOffline = true;
  await vi.advanceTimersByTimeAsync(20_000);
  earlier.suspend();
  const session = open();
  const [failed] = await session.loader.get(CHAT);
  expect(failed).toMatchObject({ failed: true });
  service.isOffline = false;
  session.messages.write(CHAT, [asBeingSent(failed!)]);
  const message = { chatId: CHAT, message: '找客户', waitingMessageId: WAITING };
  void session.streams.startGlobalSSEStream({ ...ACCOUNT, ...message });
  await vi.advanceTimersByTimeAsync(5000);
  expect(service.sent).toEqual(['找客户']);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test.each([
  { arrives: true, outcome: [[true]] },
  { arrives: true, isOffline: true, outcome: [[true]] },
  { arrives: false, outcome: [[false]] },
])(
  'after a 504, a message counts as lost only after 30 s: %o',
  async ({ arrives, isOffline = false, outcome }) => {
    fake.service.faults = [{ status: 504 }];
    const session = open();
    const onSettled = settled();
    send(session, onSettled);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(notices.mock.calls.map(([toast]) => toast.text1)).toEqual(['服务响应较慢，正在确认消息是否送达']);
    if (arrives) fake.service.begin();
    fake.service.isOffline = isOffline;
    await vi.advanceTimersByTimeAsync(15_000);
    fake.service.isOffline = false;
    await vi.advanceTimersByTimeAsync(5000);
    expect(onSettled.mock.calls).toEqual(outcome);
    expect(fake.service.sent).toEqual(['找客户']);
    expect(session.states.isBusy(CHAT)).toBe(false);
    if (arrives) expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
  },
);

test('a message that the service answers although it has reported an error does not count as failed', async () => {
  fake.service.faults = [{ status: 500 }];
  const session = open();
  const onSettled = settled();
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(100);
  fake.service.begin();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onSettled.mock.calls).toEqual([[true]]);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
});

test('a message that has arrived does not count as lost while the service is too busy to be read', async () => {
  const { service } = fake;
  service.faults = [{ cutAfter: 0 }];
  service.frameInterval = 1;
  const session = open();
  const onSettled = settled();
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(100);
  let isBusy = true;
  globalThis.fetch = async (...request) => {
    const response = await service.fetch(...request);
    if (!isBusy || service.requests.at(-1)?.route !== 'GET messages') return response;
    isBusy = false;
    return Response.json({}, { status: 429 });
  };
  await vi.advanceTimersByTimeAsync(10_000);
  expect(isBusy).toBe(false);
  expect(onSettled.mock.calls).toEqual([[true]]);
});

test('a message fails if the code that sends it cannot be loaded', async () => {
  vi.resetModules();
  vi.doMock('./stream/connection-module', () => {
    throw new TypeError('Failed to fetch dynamically imported module');
  });
  const { ChatSession } = await import('./chat-session');
  const session = new ChatSession();
  session.setAccount(ACCOUNT);
  const onSettled = settled();
  send(session, onSettled);
  for (let second = 0; second < 10; second += 1) {
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(1000);
  }
  vi.doUnmock('./stream/connection-module');
  expect(session.messages.read(CHAT)).toMatchObject([{ waiting: false, failed: true }]);
  expect(onSettled.mock.calls).toEqual([[false]]);
});

test('an error in the stream before the confirmation is not replaced by a generic notice', async () => {
  const { service } = fake;
  service.script = [{ type: 'e', v: '内容包含敏感信息' }, { done: true }];
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(session.messages.read(CHAT)).toMatchObject([{ message: '找客户', failed: true }]);
  expect(notices.mock.calls.map(([toast]) => toast.text1)).toEqual(['内容包含敏感信息']);
});

test('a failed demonstration leaves no message that could be sent again', async () => {
  fake.service.faults = [{ status: 404, body: { message: '演示内容不存在' } }];
  const session = open();
  const onSettled = settled();
  send(session, onSettled, { mode: 'replay' });
  for (const passed of [10, 1000]) {
    await vi.advanceTimersByTimeAsync(passed);
    expect(await open().loader.get(CHAT)).toEqual([]);
  }
  await vi.advanceTimersByTimeAsync(60_000);
  expect(session.messages.read(CHAT)).toEqual([]);
  expect(notices).toHaveBeenCalledOnce();
  expect(notices.mock.calls[0]?.[0]).not.toHaveProperty('props.action');
  expect(onSettled.mock.calls).toEqual([[false]]);
});

const OTHER_QUESTION = {
  type: 'query_message',
  v: { id: 101, chat_id: CHAT, type: 'USER', message: '写封信' },
};
test('a lost message stays while a message from another device is being answered', async () => {
  const { service } = fake;
  const session = open();
  const onSettled = settled();
  service.isOffline = true;
  send(session, onSettled);
  // Another window has failed to send one too.
  const other = { id: 'w2', type: 'USER', message: '报价', failed: true } as const;
  session.messages.change(CHAT, (messages) => [...messages, other]);
  await vi.advanceTimersByTimeAsync(50);
  service.isOffline = false;
  service.script = service.script.with(0, OTHER_QUESTION);
  service.begin();
  await vi.advanceTimersByTimeAsync(10_000);
  const messages = session.messages.read(CHAT);
  expect(messages.filter(({ failed }) => failed)).toMatchObject([{ id: WAITING, message: '找客户' }, other]);
  expect(texts(messages.filter(({ failed }) => !failed))).toEqual(texts(service.messages));
  expect(onSettled.mock.calls).toEqual([[false]]);
});

test('a lost message can be sent again, as what it was, and is answered once', async () => {
  const session = open();
  fake.service.isOffline = true;
  const agentRun = { execution_source: 'agent_manual' } as const;
  send(session, undefined, agentRun);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(session.messages.read(CHAT)).toMatchObject([{ failed: true }]);
  expect(session.states.isBusy(CHAT)).toBe(false);
  const [toast] = notices.mock.calls.at(-1) ?? [];
  expect(toast).toMatchObject({ text1: '消息未发送成功，请重试', props: { action: { label: '重试' } } });

  fake.service.isOffline = false;
  expect(await session.resend(CHAT, WAITING)).toBe(true);
  expect(session.messages.read(CHAT)).toMatchObject([{ waiting: true, failed: false }]);
  await vi.advanceTimersByTimeAsync(3000);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
  expect(session.messages.read(CHAT)).toHaveLength(2);
  expect(fake.service.requests.findLast(({ route }) => route === 'POST messages')?.body).toMatchObject(
    agentRun,
  );
});

test('a refused message is sent again as what it was, also after a restart', async () => {
  const agentRun = { execution_source: 'agent_manual' } as const;
  const refusal = { status: 402, body: { code: 40001 } };
  fake.service.faults = [refusal, refusal];
  const session = open();
  send(session, undefined, agentRun);
  await vi.advanceTimersByTimeAsync(3000);
  await session.resend(CHAT, WAITING);
  await vi.advanceTimersByTimeAsync(3000);
  const restarted = open();
  await restarted.loader.get(CHAT);
  await restarted.resend(CHAT, WAITING);
  await vi.advanceTimersByTimeAsync(3000);
  const sent = fake.service.requests.filter(({ route }) => route === 'POST messages');
  expect(sent.map(({ body }) => body)).toMatchObject([agentRun, agentRun, agentRun]);
});

test('a message right after a start does not end an answer that is still running, even if its status cannot be read at first', async () => {
  const { service } = fake;
  service.frameInterval = 100;
  service.begin();
  await vi.advanceTimersByTimeAsync(100);
  const session = open();
  const onSettled = settled();
  const [forPoll, forMessage] = [502, 502].map((status) => Response.json({}, { status }));
  globalThis.fetch = vi.fn(service.fetch).mockResolvedValueOnce(forPoll!).mockResolvedValueOnce(forMessage!);
  session.poll.watch(CHAT);
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(3000);
  expect(fake.service.sent).toEqual([]);
  expect(onSettled.mock.calls).toEqual([[false]]);
  expect(notices.mock.lastCall?.[0].text1).toBe('当前对话还在回复，请稍后重试');
  expect(session.states.getSSEState(CHAT)).toEqual(IDLE_STREAM_STATE);
  expect(session.messages.find(CHAT, ANSWER)?.message).toBe(FULL_ANSWER);
});

test('a message right after an outage does not end an answer that another device has started meanwhile', async () => {
  const { service } = fake;
  const session = open();
  const onSettled = settled();
  session.poll.watch(CHAT);
  service.frameInterval = 300;
  send(session);
  await vi.advanceTimersByTimeAsync(10_000);
  service.isOffline = true;
  await vi.advanceTimersByTimeAsync(60_000);
  service.frameInterval = 1000;
  service.begin();
  service.isOffline = false;
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(3000);
  expect(service.sent).toHaveLength(1);
  expect(onSettled.mock.calls).toEqual([[false]]);
});

test("a chat's first message is not resent during an answer that another device has started meanwhile", async () => {
  const { service } = fake;
  const session = open();
  session.poll.watch(CHAT);
  service.isOffline = true;
  send(session, undefined, { opensChat: true });
  await vi.advanceTimersByTimeAsync(20_000);
  service.frameInterval = 1000;
  service.script = service.script.with(0, OTHER_QUESTION);
  service.begin();
  service.isOffline = false;
  const attempts = service.sent.length;
  await session.resend(CHAT, WAITING);
  await vi.advanceTimersByTimeAsync(3000);
  expect(service.sent).toHaveLength(attempts);
  expect(service.isActive).toBe(true);
});

test('the next message is sent after a complete answer, even if the service still reports that one as running', async () => {
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(100);
  session.poll.watch(CHAT);
  await vi.advanceTimersByTimeAsync(900);
  vi.spyOn(fake.service, 'isActive', 'get').mockReturnValueOnce(true);
  send(session);
  await vi.advanceTimersByTimeAsync(1000);
  expect(fake.service.sent).toHaveLength(2);
  expect(notices).not.toHaveBeenCalled();
});

test("a message is not resent during an answer, even if that one's connection has broken", async () => {
  const session = open();
  session.messages.write(CHAT, [{ id: 'w1', type: 'USER', message: '写封信', failed: true }]);
  send(session);
  await vi.advanceTimersByTimeAsync(150);
  fake.service.isOffline = true;
  await vi.advanceTimersByTimeAsync(1000);
  fake.service.isOffline = false;
  expect(await session.resend(CHAT, 'w1')).toBe(false);
  expect(notices.mock.lastCall?.[0].text1).toBe('当前对话还在回复，请稍后重试');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(fake.service.sent).toEqual(['找客户']);
});

test('a message is not resent if another one was sent while the chat was being checked', async () => {
  const { service } = fake;
  const session = open();
  session.messages.write(CHAT, [{ id: 'w1', type: 'USER', message: '写封信', failed: true }]);
  globalThis.fetch = vi.fn(service.fetch).mockImplementationOnce(async (...request) => {
    await pause(100);
    return service.fetch(...request);
  });
  const resent = session.resend(CHAT, 'w1');
  await vi.advanceTimersByTimeAsync(50);
  send(session);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await resent).toBe(false);
  expect(service.sent).toEqual(['找客户']);
  expect(session.messages.find(CHAT, 'w1')).toMatchObject({ failed: true });
});

/** The search once more, with new messages. */
const nextSearch = (): typeof fake.service.script =>
  JSON.parse(JSON.stringify(fake.service.script).replaceAll(/"(id|mid)":10/g, '"$1":20'));

test.each([
  ['at first', false],
  ['after an answer to this one', true],
])('an answer that another device has started is streamed here too, %s', async (_, hasAsked) => {
  const { service } = fake;
  const session = open();
  session.poll.watch(CHAT);
  if (hasAsked) {
    send(session);
    await vi.advanceTimersByTimeAsync(20_000);
    service.storeAnswer();
    service.script = nextSearch();
  }
  await vi.advanceTimersByTimeAsync(100);
  service.frameInterval = 1000;
  service.begin();
  await vi.advanceTimersByTimeAsync(10_500);
  expect(session.states.isBusy(CHAT)).toBe(true);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test.each(['its place in the chat', 'the composer'])(
  'a message that arrived although its response was lost is not sent twice, from %s',
  async (from) => {
    const session = open();
    session.poll.watch(CHAT);
    fake.service.faults = [{ cutAfter: 0 }];
    send(session);
    await vi.advanceTimersByTimeAsync(1);
    fake.service.isOffline = true;
    await vi.advanceTimersByTimeAsync(20_000);
    expect(session.messages.read(CHAT)).toMatchObject([{ failed: true }]);
    fake.service.isOffline = false;
    notices.mockClear();
    if (from === 'the composer') {
      const onSettled = settled();
      session.messages.write(CHAT, []);
      send(session, onSettled);
      await vi.advanceTimersByTimeAsync(1000);
      expect(onSettled.mock.calls).toEqual([[true]]);
    } else expect(await session.resend(CHAT, WAITING)).toBe(false);
    expect(notices).not.toHaveBeenCalled();
    expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
    expect(fake.service.sent).toEqual(['找客户']);
  },
);

/** The search, with a question that the service received an hour ago by the local clock. */
function searchAnHourAgo() {
  const created_at = new Date(Date.now() - 3_600_000).toISOString();
  const [question, ...answer] = fake.service.script;
  return [{ ...question, v: { ...(question?.v as object), created_at } }, ...answer];
}
test('an older question with the same words is no proof that a lost message has arrived', async () => {
  const { service } = fake;
  const next = nextSearch();
  service.script = searchAnHourAgo();
  service.begin();
  await vi.advanceTimersByTimeAsync(1000);
  service.storeAnswer();
  service.script = next;
  const session = open();
  service.isOffline = true;
  send(session);
  await vi.advanceTimersByTimeAsync(20_000);
  service.isOffline = false;
  expect(await session.resend(CHAT, WAITING)).toBe(true);
  await vi.advanceTimersByTimeAsync(3000);
  expect(service.messages).toHaveLength(4);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test.each([{ opensChat: true }, { opensChat: false }])(
  "a chat's first message that has arrived is recognized although the local clock is an hour ahead: %o",
  async (options) => {
    const { service } = fake;
    service.script = searchAnHourAgo();
    service.frameInterval = 1;
    service.faults = [{ cutAfter: 0 }];
    const session = open();
    const onSettled = settled();
    send(session, onSettled, options);
    await vi.advanceTimersByTimeAsync(10_000);
    expect(onSettled.mock.calls).toEqual([[true]]);
    expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
  },
);

test("a chat's first message that arrived before a restart is recognized although the local clock is an hour ahead", async () => {
  const { service } = fake;
  service.script = searchAnHourAgo();
  service.frameInterval = 1;
  service.faults = [{ cutAfter: 0 }];
  const closed = open();
  send(closed);
  await vi.advanceTimersByTimeAsync(100);
  closed.suspend();
  const session = open();
  await session.loader.get(CHAT);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test('of two windows that wait for the same message of a closed one, only one sends it again', async () => {
  const { service } = fake;
  const closed = open();
  globalThis.fetch = () => new Promise(() => {});
  send(closed);
  await vi.advanceTimersByTimeAsync(300);
  globalThis.fetch = service.fetch;
  expect(await open().loader.get(CHAT)).toMatchObject([{ message: '找客户' }]);
  closed.suspend();
  service.questionDelay = 5000;
  const windows = [open(), open()];
  for (const session of windows) {
    send(session);
    await vi.advanceTimersByTimeAsync(1000);
  }
  await vi.advanceTimersByTimeAsync(60_000);
  expect(service.sent).toEqual(['找客户']);
  for (const { messages } of windows) expect(texts(messages.read(CHAT))).toEqual(texts(service.messages));
});

test('a message that was read from the service does not count as lost if the service cannot be reached afterwards', async () => {
  fake.service.faults = [{ cutAfter: 0 }];
  const session = open();
  const onSettled = settled();
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(50);
  await session.loader.tryRefresh(CHAT);
  fake.service.isOffline = true;
  await vi.advanceTimersByTimeAsync(20_000);
  expect(onSettled.mock.calls).toEqual([[true]]);
  expect(notices).not.toHaveBeenCalled();
});

test('a failed message that is sent again from the composer is shown as being sent, and a second failure is told', async () => {
  const session = open();
  fake.service.isOffline = true;
  send(session);
  await vi.advanceTimersByTimeAsync(20_000);
  session.messages.write(CHAT, []);
  send(session);
  expect(session.messages.read(CHAT)).toMatchObject([{ waiting: true }]);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(notices).toHaveBeenCalledTimes(2);
});

test.each([4000, 20_000])(
  'the next message does not end the answer to one that seemed lost for %i ms but had arrived',
  async (offlineMs) => {
    const { service } = fake;
    service.frameInterval = 3000;
    const session = open();
    session.poll.watch(CHAT);
    service.faults = [{ cutAfter: 0 }];
    send(session);
    await vi.advanceTimersByTimeAsync(1);
    service.isOffline = true;
    await vi.advanceTimersByTimeAsync(offlineMs);
    service.isOffline = false;
    const [id, message] = ['w2', '写封信'];
    session.messages.change(CHAT, (messages) => [...messages, { id, type: 'USER', message, waiting: true }]);
    void session.streams.startGlobalSSEStream({ ...ACCOUNT, chatId: CHAT, message, waitingMessageId: id });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(service.sent).toEqual(['找客户']);
    expect(session.messages.find(CHAT, id)).toMatchObject({ failed: true });
    expect(session.messages.find(CHAT, ANSWER)?.message).toBe(FULL_ANSWER);
  },
);

test('a late message that seemed lost is not sent again while it may still arrive', async () => {
  const { service } = fake;
  service.faults = [{ status: 504 }];
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(1);
  service.isOffline = true;
  await vi.advanceTimersByTimeAsync(10_000);
  service.isOffline = false;
  expect(await session.resend(CHAT, WAITING)).toBe(true);
  await vi.advanceTimersByTimeAsync(10_000);
  service.begin();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(service.sent).toEqual(['找客户']);
  expect(texts(session.messages.read(CHAT))).toEqual(texts(service.messages));
});

test('the check of a silent connection does not interrupt the next message', async () => {
  const { service } = fake;
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(200);
  service.isStalled = true;
  globalThis.fetch = async (...request) => {
    const response = await service.fetch(...request);
    if (service.requests.at(-1)?.route === 'GET stream-status') await pause(2000);
    return response;
  };
  await vi.advanceTimersByTimeAsync(50_000);
  session.streams.stopGlobalSSEStream(CHAT);
  service.isStalled = false;
  service.questionDelay = 5000;
  const onSettled = settled();
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(onSettled.mock.calls).toEqual([[true]]);
  expect(service.sent).toHaveLength(2);
});

test('a message counts as sent while its answer runs, even if no connection lasts until the first frame', async () => {
  fake.service.frameInterval = 1000;
  fake.service.faults = Array.from({ length: 4 }, () => ({ cutAfter: 0 }));
  const session = open();
  const onSettled = settled();
  send(session, onSettled);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(onSettled.mock.calls).toEqual([[true]]);
  expect(notices).not.toHaveBeenCalled();
  expect(texts(session.messages.read(CHAT))).toEqual(texts(fake.service.messages));
});

test.each(['ends', 'is refused'])(
  'a message whose connection %s after the session was lost is not shown as being sent for ever',
  async (end) => {
    fake.service.faults = [
      end === 'ends' ? { cutAfter: 0, closingFrame: { done: true } } : { status: 403, body: {} },
    ];
    const session = open();
    send(session);
    session.setAccount(null);
    await vi.advanceTimersByTimeAsync(5000);
    session.setAccount(ACCOUNT);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(session.messages.read(CHAT).some(({ waiting }) => waiting)).toBe(false);
  },
);

test('a stopped or replaced start sends nothing; of two quick starts the last one is sent', async () => {
  const session = open();
  const start = (message: string) =>
    void session.streams.startGlobalSSEStream({ ...ACCOUNT, chatId: CHAT, message });
  start('一');
  session.streams.stopGlobalSSEStream(CHAT);
  start('二');
  start('三');
  await vi.advanceTimersByTimeAsync(2000);
  expect(fake.service.sent).toEqual(['三']);
});

test.each([
  ['for 45 seconds', 0],
  ['when the clock is put back', -3_600_000],
])('resumes the answer if the service is silent %s', async (_, correction) => {
  const session = open();
  send(session);
  await vi.advanceTimersByTimeAsync(200);
  fake.service.isStalled = true;
  vi.setSystemTime(Date.now() + correction);
  fake.service.startedAt += correction;
  await vi.advanceTimersByTimeAsync(75_000);
  expect(session.states.getSSEState(CHAT)).toEqual(IDLE_STREAM_STATE);
  expect(session.messages.find(CHAT, ANSWER)?.message).toBe(fake.service.messages.at(-1)?.message);
});
