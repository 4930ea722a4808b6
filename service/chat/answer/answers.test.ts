import { describe, expect, test } from 'vitest';
import type { AccountName } from '../../account/seed';
import { acceptingOffers, requestAs, type SendRequest } from '../../ask';
import { frozenClock, MINUTE } from '../../core/clock';
import { parseWorlds, stringifyWorlds } from '../../core/data-file';
import { createService, type Service } from '../../core/service';
import { findOr404 } from '../../core/resource';
import type { FrameData, StoredMessage } from '../records';
import { findBuyers } from '../work/find-buyers';
import { chats } from '../seed';
import { startAnswer } from './start';

const BUYERS = '帮我找德国的灯具进口商';

interface ReceivedFrame {
  id: string;
  data: FrameData;
}

/** Sends requests as the client does. */
function client(service: Service, name: AccountName = 'complete', change = (ask: SendRequest) => ask) {
  const ask = change(requestAs(service, name));
  const json = async (method: string, path: string, body?: unknown) => (await ask(method, path, body)).json();
  return {
    ask,
    json,
    newChat: async (): Promise<number> => (await json('POST', '/chats', { name: '新对话' })).data.id,
    messages: async (chat: number): Promise<StoredMessage[]> =>
      (await json('GET', `/chats/${chat}/messages`)).data,
  };
}

/** Reads frames until the stream ends or `most` frames have arrived. */
async function read(answer: Response, most = Infinity): Promise<ReceivedFrame[]> {
  const frames: ReceivedFrame[] = [];
  const reader = (answer.body as ReadableStream<Uint8Array>).getReader();
  while (frames.length < most) {
    const { done, value } = await reader.read();
    if (done) return frames;
    const text = new TextDecoder().decode(value);
    const id = /^id: (.+)$/m.exec(text)?.[1] ?? '';
    frames.push({ id, data: JSON.parse(/^data: (.+)$/m.exec(text)?.[1] ?? '{}') });
  }
  await reader.cancel();
  return frames;
}

const joinText = (frames: ReceivedFrame[], type: string) =>
  frames.map(({ data }) => (data.type === type ? data.v : '')).join('');

describe('an assistant answer', () => {
  test('is stored as the sum of its frames, with its search results', async () => {
    const { ask, json, newChat, messages } = client(createService(), 'complete', acceptingOffers);
    const chat = await newChat();
    const frames = await read(await ask('POST', `/chats/${chat}/messages?check=false`, { message: BUYERS }));
    const [question, answer] = await messages(chat);
    expect(question).toMatchObject({ type: 'USER', message: BUYERS });
    expect(answer).toMatchObject({
      type: 'SYSTEM',
      message: joinText(frames, 'f'),
      status: joinText(frames, 'i'),
      thinking: false,
      intent: ['acquisition'],
    });
    expect(frames.slice(-2).map(({ data }) => [data['done'], data['close']])).toEqual([
      [true, undefined],
      [undefined, true],
    ]);

    const actions = (answer?.actions ?? []).map((action) => JSON.parse(action));
    const card = actions.find(({ type }) => type === 'chat_card').card;
    const list = await json('GET', `/prospect/companies?chat_card_id=${card.id}&page=1&page_size=5`);
    expect(card.status).toBe('已完成');
    expect(list.data).toHaveLength(5);
    expect(list.total).toBe(actions.find(({ type }) => type === 'batch_companies').companies.length);
  });

  test('resumes exactly after any frame that the client has received', async () => {
    const clock = frozenClock({ hold: true });
    const { ask, newChat, messages } = client(createService({ clock }));
    const chat = await newChat();
    const started = await ask('POST', `/chats/${chat}/messages?check=false`, { message: '写一封开发信' });
    clock.advance(1500);
    const [first] = await read(started, 1);
    // A second reader from the start receives all frames so far.
    const resume = (after = '') => ask('POST', `/chats/${chat}/messages?check=true${after}`, {});
    const whole = read(await resume());
    const cuts = [1, 2, 3, 7, 20].map(async (cut) => {
      const id = `${first?.id.split('-')[0]}-${cut}`;
      return { cut, rest: await read(await resume(`&lastEventId=${id}`)) };
    });
    await Promise.all([whole, ...cuts, passTime(clock)]);
    for (const { cut, rest } of await Promise.all(cuts)) expect(rest).toEqual((await whole).slice(cut));
    expect((await messages(chat)).at(-1)?.message).toBe(joinText(await whole, 'f'));

    const finished = await read(await resume(`&lastEventId=${first?.id}`));
    expect(finished.map(({ data }) => data)).toEqual([
      { done: true, reason: 'no_active_stream', stream_active: false },
      { close: true },
    ]);
  });

  test('continues without a reader and after a restart of the service', async () => {
    const clock = frozenClock({ hold: true });
    const before = createService({ clock });
    const early = client(before);
    const chat = await early.newChat();
    const started = await early.ask('POST', `/chats/${chat}/messages?check=false`, {
      message: BUYERS,
      execution_source: 'agent_manual',
    });
    clock.advance(3000);
    const received = await read(started, 30);
    const [, partial] = await early.messages(chat);
    const { data: status } = await early.json('GET', `/chats/${chat}/stream-status`);
    expect(status).toMatchObject({ active: true, active_message_id: partial?.id });
    expect(status.partial_snapshot.status).toBe(partial?.status);
    expect(partial?.status).not.toBe('');

    const stored = parseWorlds(stringifyWorlds({ x: { data: before.world.data, ahead: 0 } }));
    const { ask, messages } = client(createService({ clock, data: stored['x']?.data }));
    const rest = read(
      await ask('POST', `/chats/${chat}/messages?check=true&lastEventId=${received.at(-1)?.id}`, {}),
    );
    await Promise.all([rest, passTime(clock)]);
    const frames = [...received, ...(await rest)];
    const answer = (await messages(chat)).at(-1);
    expect(answer?.message).toBe(joinText(frames, 'f'));
    expect(answer?.status).toBe(joinText(frames, 'i'));
  });

  test('can be stopped: the message keeps its text so far and the stream ends at once', async () => {
    const clock = frozenClock({ hold: true });
    const { ask, json, newChat, messages } = client(createService({ clock }));
    const chat = await newChat();
    const frames = read(
      await ask('POST', `/chats/${chat}/messages?check=false`, { message: '写一封开发信' }),
    );
    clock.advance(2500);
    expect(await json('POST', `/chats/${chat}/stop`)).toEqual({ data: { stopped: true } });
    expect((await frames).slice(-3).map(({ data }) => data.type ?? Object.keys(data)[0])).toEqual([
      'stopped',
      'done',
      'close',
    ]);
    clock.advance(MINUTE);
    const answer = (await messages(chat)).at(-1);
    expect(answer).toMatchObject({ type: 'CANCELLED', message: joinText(await frames, 'f') });
    expect(await json('POST', `/chats/${chat}/stop`)).toEqual({ data: { stopped: false } });
  });

  test('continues in the same message after its question was answered', async () => {
    const service = createService();
    const { ask, json, newChat, messages } = client(service);
    const chat = await newChat();
    const send = async (body: unknown) =>
      read(await ask('POST', `/chats/${chat}/messages?check=false`, body));
    await send({ message: '对 Nordwind Leuchten GmbH 做背调' });
    const asked = (await messages(chat)).at(-1);
    const [interrupt] = asked?.interrupts ?? [];
    expect(asked).toMatchObject({ thinking: false, message: '' });
    expect(interrupt).toMatchObject({ approval_scope: 'paid_tools_batch', free_remaining: 2 });

    const resume_value = { type: 'selection', value: 0, approval_id: interrupt?.approval_id };
    const body = { message: '0', message_id: asked?.id, resume_value };
    const frames = await send(body);
    const stored = await messages(chat);
    expect(stored).toHaveLength(2);
    expect(stored[1]).toMatchObject({
      id: asked?.id,
      message: joinText(frames, 'f'),
      status: `${asked?.status}${joinText(frames, 'i')}`,
      total_points: '0',
      interrupts: [{ resume_value }],
    });
    const report = await json('GET', `/background-check/reports/content?key=${stored[1]?.report_key}`);
    expect(report.data.content).toBe(joinText(frames, 'rc'));
    expect((await json('GET', '/member/background-check-quota')).data.free_remaining).toBe(1);
    const again = await ask('POST', `/chats/${chat}/messages?check=false`, body);
    expect(again.status).toBe(409);
  });

  test('can start without a question, in an empty chat', async () => {
    const service = createService();
    const { ask, newChat, messages } = client(service);
    const chat = await newChat();
    const { world } = service;
    const turn = startAnswer(world, findOr404(world.get(chats), chat), '', findBuyers);
    const frames = await read(await ask('POST', `/chats/${chat}/messages?check=true`, {}));
    const name = findOr404(world.get(chats), chat).name;
    expect([name, await messages(chat)]).toEqual([
      '新对话',
      [expect.objectContaining({ id: turn.mid, type: 'SYSTEM', message: joinText(frames, 'f') })],
    ]);
  });

  test('recognises companies found earlier in the chat', async () => {
    const { ask, json, newChat, messages } = client(createService(), 'complete', acceptingOffers);
    const chat = await newChat();
    const send = async (body: unknown) =>
      read(await ask('POST', `/chats/${chat}/messages?check=false`, body));
    await send({ message: BUYERS });
    const total = async () => (await json('GET', '/prospect/companies?page_size=1&lifecycle=all')).total;
    const before = await total();
    const [first] = (await json('GET', '/prospect/companies?page_size=1')).data;
    await send({ message: `对 ${first.display_name} 做背调` });
    const asked = (await messages(chat)).at(-1);
    const approval_id = asked?.interrupts?.[0]?.approval_id;
    await send({ message_id: asked?.id, resume_value: { type: 'selection', value: 0, approval_id } });
    expect(await total()).toBe(before);
    expect((await json('GET', `/prospect/companies/${first.id}`)).data.has_background_check).toBe(true);
  });

  test.each([
    ['查 Hartwell Trading Ltd 的海关数据', ['tendata', 'f', 'credit']],
    ['写一份墨西哥五金市场报告', ['rc', 'rc_done', 'f']],
    ['写一封开发信', ['f']],
    ['客户问价格，怎么回', ['f', 'interrupt']],
    ['想进入新市场', ['interrupt']],
    ['找 Muster GmbH 的采购联系人', ['f', 'interrupt']],
    ['分析一下 Maplecrest Hardware Inc.', ['company_basic', 'f']],
    ['批量核对 Muster GmbH 和同行', ['f', 'credit']],
    ['测试报错', ['f', 'e']],
    ['测试违规', ['f', 'violation']],
    ['写一篇很长的指南', ['f']],
    ['谢谢', ['f']],
  ])('to "%s" contains %j', async (message, types) => {
    const { ask, newChat, messages } = client(createService(), 'complete', acceptingOffers);
    const chat = await newChat();
    const frames = await read(await ask('POST', `/chats/${chat}/messages?check=false`, { message }));
    const sent = new Set(frames.map(({ data }) => data.type));
    expect([...sent].filter((type) => types.includes(type ?? ''))).toEqual(types);
    const answer = (await messages(chat)).at(-1);
    const failure = frames.find(({ data }) => data.type === 'e' || data.type === 'violation');
    expect(answer?.message).toBe(failure?.data.v ?? joinText(frames, 'f'));
    expect(answer?.status).toBe(joinText(frames, 'i'));
    expect(frames.at(-1)?.data).toEqual({ close: true });
  });

  test.each([
    ['nopoints', 40001],
    ['expired', 40002],
  ] as const)('is refused for the account %s with code %i', async (name, code) => {
    const { ask, newChat, messages } = client(createService(), name);
    const chat = await newChat();
    const refused = await ask('POST', `/chats/${chat}/messages?check=false`, { message: BUYERS });
    expect([refused.status, (await refused.json()).code]).toEqual([402, code]);
    expect(await messages(chat)).toEqual([]);
  });
});

/** Advances a held clock until all answers have ended. */
async function passTime(clock: ReturnType<typeof frozenClock>) {
  for (let step = 0; step < 1200; step += 1) {
    clock.advance(100);
    await new Promise((resolve) => setImmediate(resolve));
  }
}
