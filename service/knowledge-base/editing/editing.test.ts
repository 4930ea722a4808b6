import { afterEach, expect, test } from 'vitest';
import { requestAs } from '../../ask';
import { frozenClock, MINUTE, SECOND } from '../../core/clock';
import { createService } from '../../core/service';

type Frame = { type: string; event?: { type: string; seq: number } } & Record<string, unknown>;

const open: ReadableStreamDefaultReader[] = [];
afterEach(() => {
  for (const reader of open.splice(0)) void reader.cancel();
});

function conversation(clock = frozenClock()) {
  const service = createService({ clock });
  const ask = requestAs(service, 'complete');
  const role = 'company_profile';
  const post = async (what: string, body: object = {}) => {
    const response = await ask('POST', `/kb/edit/${what}`, { role, ...body });
    return { status: response.status, body: await response.json() };
  };
  /** Reads frames up to the first one of this type; for event frames the event's type counts. */
  const listen = async () => {
    const { body } = await ask('GET', `/kb/edit/events?role=${role}`);
    const reader = (body as ReadableStream<Uint8Array>).getReader();
    open.push(reader);
    return async (last: string) => {
      const frames: Frame[] = [];
      for (;;) {
        const { value } = await reader.read();
        const text = new TextDecoder().decode(value);
        if (!text.startsWith('data: ')) continue;
        const frame = JSON.parse(text.slice(6)) as Frame;
        frames.push(frame);
        if ((frame.event?.type ?? frame.type) === last) return frames;
      }
    };
  };
  return { service, ask, post, listen };
}

test('changes a quoted passage; page, versions and conversation agree', async () => {
  const { ask, post, listen } = conversation();
  await post('session/start');
  const until = await listen();
  const path = '/deliverables/company-profile.md';
  const text = `【引用 1/1 · 页面开头】\n页面：${path}\n> 7 天出样，30 天交货\n\n改成「7 天出样，25 天交货」`;
  expect((await post('prompt', { requestId: 'a', text })).status).toBe(200);
  const frames = await until('turn/end');
  const seqs = frames.flatMap(({ event }) => event?.seq ?? []);
  expect(seqs).toEqual(seqs.map((_, index) => index + 1));
  expect(frames.find(({ type }) => type === 'edit.commit')).toMatchObject({
    status: 'committed',
    changes: { files: [{ path, added: 1, removed: 1 }] },
  });
  const page = await (await ask('GET', '/kb/read?path=/deliverables/company-profile.md')).json();
  expect(page.data.markdown).toContain('- 7 天出样，25 天交货');
  // A later stream returns the same conversation, and a repeated request starts no second turn.
  await post('prompt', { requestId: 'a', text });
  const [snapshot] = await (await listen())('snapshot');
  expect(snapshot).toMatchObject({ cursor: seqs.length, hasMore: false });
});

test('"继续保存" saves the failed change, not its own text', async () => {
  const { ask, post, listen } = conversation();
  await post('session/start');
  const until = await listen();
  const page = async () =>
    (await (await ask('GET', '/kb/read?path=/deliverables/company-profile.md')).json()).data.markdown;
  for (const [requestId, text, status] of [
    ['a', '第二段改成「单价 $4.80」，保存会失败', 'failed'],
    ['b', '继续保存刚才的修改', 'committed'],
  ]) {
    await post('prompt', { requestId, text });
    expect(await until('turn/end')).toContainEqual(expect.objectContaining({ status }));
    expect((await page()).includes('单价 $4.80')).toBe(status === 'committed');
  }
  expect(await page()).not.toContain('继续保存');
});

test('a cancelled "继续保存" leaves the failed change to be saved later', async () => {
  const { service, ask, post } = conversation(frozenClock({ hold: true }));
  await post('session/start');
  const again = '继续保存刚才的修改';
  await post('prompt', { requestId: 'a', text: '第二段改成「单价 $4.80」，保存会失败' });
  service.clock.advance(10 * SECOND);
  await post('prompt', { requestId: 'b', text: again });
  service.clock.advance(SECOND / 2);
  await post('cancel');
  await post('prompt', { requestId: 'c', text: again });
  service.clock.advance(10 * SECOND);
  const page = await ask('GET', '/kb/read?path=/deliverables/company-profile.md');
  expect((await page.json()).data.markdown).toContain('单价 $4.80');
});

test('a question can be answered once, and a running turn refuses further requests', async () => {
  const { post, listen } = conversation();
  await post('session/start');
  const until = await listen();
  await post('prompt', { requestId: 'a', text: '先问我，再把第一段改短' });
  const asked = (await until('assistant-question')).at(-1);
  expect((await post('prompt', { requestId: 'b', text: '再改' })).body.message).toBe('上一轮还在跑');
  const answer = { callId: asked?.['callId'], answers: [{ id: 'length', selected: ['一句话'] }] };
  expect((await post('answer', answer)).status).toBe(200);
  expect((await post('answer', answer)).status).toBe(409);
  expect(await until('turn/end')).toContainEqual(expect.objectContaining({ status: 'committed' }));
});

test('asks for the facts that it is to add, and adds them only then', async () => {
  const { post, listen } = conversation();
  await post('session/start');
  const until = await listen();
  await post('prompt', { requestId: 'a', text: '补充认证与产能的具体数字。' });
  const refused = await until('turn/end');
  expect(JSON.stringify(refused)).toContain('具体内容要由你提供');
  expect(refused).toContainEqual(expect.objectContaining({ status: 'noop' }));
  await post('prompt', { requestId: 'b', text: '补充认证与产能：月产能 5 万件' });
  expect(await until('turn/end')).toContainEqual(expect.objectContaining({ status: 'committed' }));
});

test('a turn follows the clock without listeners, and the session expires after half an hour', async () => {
  const { service, post, listen } = conversation(frozenClock({ hold: true }));
  await post('session/start');
  await post('prompt', { requestId: 'a', text: '只看看' });
  service.clock.advance(10 * SECOND);
  const [snapshot] = await (await listen())('snapshot');
  expect(snapshot?.['records']).toContainEqual(expect.objectContaining({ type: 'turn/end' }));
  service.clock.advance(30 * MINUTE);
  expect((await post('prompt', { requestId: 'b', text: '再看看' })).body.code).toBe('edit_session_unbound');
  expect((await post('session/start')).body.data.created).toBe(true);
});
