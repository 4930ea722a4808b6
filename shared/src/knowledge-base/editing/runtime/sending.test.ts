import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { testService } from '../../../../../service/testing';
import { getKnowledgeBasePage } from '../../api/client';
import { emptyDraft, withText } from '../request/draft';
import { sendPrompt } from '../service';
import {
  closeClients,
  CUSTOMER,
  openClient,
  passStartDeadline,
  PROFILE,
  SAVED,
  until,
  wikiView,
} from '../testing/edit-client';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.useFakeTimers());
afterEach(closeClients);

test('shows a request at once and keeps text typed while it is sent', async () => {
  const { runtime, stateOf, type, texts, ready, onPublished } = openClient();
  await ready();
  type('改短一点');
  const sent = runtime.send();
  type('再补一句：两年质保');
  await until(() => expect(texts()).toContain('user 改短一点'));
  await sent;
  expect(stateOf()?.draft.text).toBe('再补一句：两年质保');
  await until(() => expect(texts()).toContain(SAVED));
  expect(texts().filter((text) => text.startsWith('user'))).toEqual(['user 改短一点']);
  expect(onPublished).toHaveBeenCalledWith('company_profile');
});

test('names the steps in a document that is opened after the names were loaded', async () => {
  const presentations = [{ wireName: 'kb_sandbox_read', title: '通读档案', kind: 'read' }];
  service.faults.add({ path: '/kb/edit/presentations', body: { data: { presentations } } });
  const { runtime, texts, ready, say } = openClient();
  await say('改短一点');
  await until(() => expect(texts()).toContain('tool 通读档案'));
  runtime.setView(CUSTOMER);
  await ready('ideal_customer_profile');
  runtime.updateDraft(withText(emptyDraft(), '改短一点'));
  await runtime.send();
  await until(() => expect(texts('ideal_customer_profile')).toContain('tool 通读档案'));
});

test('"这一页" means the page beside the conversation, not one opened in another window', async () => {
  const path = '/wiki/产品/LED 筒灯.md';
  const { texts, ready, runtime, type } = openClient(wikiView(path));
  await getKnowledgeBasePage('/wiki/产品/磁吸轨道灯.md');
  await ready('wiki');
  type('把这一页的第二段改成「整批更换」');
  await runtime.send();
  await until(() => expect(texts('wiki')).toContain(SAVED));
  const page = await getKnowledgeBasePage(path);
  expect(page.success && (page.data.content ?? page.data.markdown)).toContain('整批更换');
});

test.each([1, 2])('carries out a request once after %d lost responses', async (times) => {
  const { runtime, stateOf, texts, say, done } = openClient();
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, times });
  await say('改短一点');
  // The text stays in the draft while the outcome is unknown.
  expect(stateOf()?.draft.text).toBe(times === 1 ? '' : '改短一点');
  if (times === 2) await runtime.send();
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(stateOf()).toMatchObject({ error: '', draft: { text: '' } });
  expect(texts().filter((text) => text.startsWith('user'))).toEqual(['user 改短一点']);
});

test.each([true, false])(
  'carries out a request once if the panel is closed while sending and the request is sent again (after earlier messages: %s)',
  async (hasTalked) => {
    const { runtime, owner, ready, type, say, done } = openClient();
    if (hasTalked) {
      await say('第一句');
      await done();
    }
    await ready();
    type('价格都加 10%');
    service.faults.add({ path: '/kb/edit/prompt', slow: 1000, times: 1 });
    void runtime.send();
    await vi.advanceTimersByTimeAsync(100);
    runtime.leavePage();
    const next = openClient(PROFILE, owner);
    await next.ready();
    await vi.advanceTimersByTimeAsync(2000);
    void next.runtime.send();
    next.type(`${next.stateOf()?.draft.text}，还有一句`);
    await vi.advanceTimersByTimeAsync(5000);
    expect(next.texts().filter((text) => text.includes('10%'))).toEqual(['user 价格都加 10%']);
    expect(next.stateOf()?.draft.text).toBe('，还有一句');
  },
);

test('a request that appears during its retry has not failed', async () => {
  const { runtime, stateOf, texts, ready, type } = openClient();
  await ready();
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, times: 1 });
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, slow: 3000, times: 1 });
  type('改短一点');
  void runtime.send();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(texts()).toContain('user 改短一点');
  expect(stateOf()).toMatchObject({ error: '', draft: { text: '' }, sending: null });
});

test('keeps an undelivered request despite an equal earlier message and one from another window', async () => {
  const { stateOf, texts, say, done } = openClient();
  await say('再短一点');
  await done();
  service.faults.add({ path: '/kb/edit/prompt', offline: true, times: 2 });
  await say('再短一点');
  await sendPrompt('company_profile', 'elsewhere', '补一句：两年质保');
  await until(() => expect(texts()).toContain('user 补一句：两年质保'));
  await done();
  expect(stateOf()).toMatchObject({ error: expect.stringMatching(/./), draft: { text: '再短一点' } });
});

test('assigns a request to the page from which it was sent', async () => {
  const { runtime, stateOf, type, texts, ready } = openClient();
  await ready();
  type('改短一点');
  const sending = runtime.send();
  runtime.setView(CUSTOMER);
  type('收窄到德国');
  await sending;
  await ready('ideal_customer_profile');
  service.clock.advance(200_000);
  await passStartDeadline();
  expect(stateOf('ideal_customer_profile')).toMatchObject({
    rows: [],
    error: '',
    draft: { text: '收窄到德国' },
  });
  runtime.setView(PROFILE);
  await until(() => expect(texts().at(-1)).toBe(SAVED));
  expect(stateOf()).toMatchObject({ draft: { text: '' }, error: '' });
});

test.each([
  ['字'.repeat(1400), /^内容太长/, undefined],
  ['改短一点', /^请求没有完成/, { path: '/kb/edit/prompt', status: 500 }],
  ['改短一点', /^整理服务未连接/, { path: '/kb/edit/session/start', status: 503, code: 'runtime_offline' }],
])('keeps a request that cannot be sent in the draft: %.4s', async (text, error, fault) => {
  const { stateOf, say } = openClient();
  if (fault) service.faults.add(fault);
  await say(text);
  expect(stateOf()).toMatchObject({ draft: { text }, rows: [], error: expect.stringMatching(error) });
});

test('reports a refused request after the panel was closed, and keeps it in the draft', async () => {
  const { runtime, owner, ready, type, toast } = openClient();
  await ready();
  type('改短一点');
  const body = { code: 'turn_running', reason: '上一轮还在跑' };
  service.faults.add({ path: '/kb/edit/prompt', status: 409, body, times: 1 });
  const sent = runtime.send();
  runtime.leavePage();
  await until(() =>
    expect(toast).toHaveBeenCalledExactlyOnceWith(
      expect.stringMatching(/^企业档案的修改没有发出：这一轮还在生成/),
    ),
  );
  await sent;
  expect(openClient(PROFILE, owner).stateOf()?.draft.text).toBe('改短一点');
});

test('starts a new conversation with the same request if the service has closed the old one', async () => {
  const { texts, say, done } = openClient();
  await say('只看看');
  await done();
  service.clock.advance(3_600_000);
  await say('改短一点');
  await until(() => expect(texts()).toContain(SAVED));
  expect(texts()).not.toContain('user 只看看');
  const [, first, second] = service.sent('POST /kb/edit/prompt') as { requestId: string }[];
  expect(first?.requestId).toBe(second?.requestId);
});

test('a suggested request leaves a typed line that begins with it unchanged', async () => {
  const { runtime, stateOf, texts, type, ready } = openClient();
  await ready();
  type('再试一次，这次用英文');
  await runtime.commitAction('retry');
  expect([texts(), stateOf()?.draft.text]).toEqual([['user 再试一次'], '再试一次，这次用英文']);
});

test('submits an answer once', async () => {
  const { runtime, stateOf, say } = openClient();
  await say('问我');
  const question = () => stateOf()?.rows.find((row) => row.kind === 'question');
  await until(() => expect(question()).toBeDefined());
  const callId = question()?.callId ?? '';
  const answers = [{ id: 'length', selected: ['一句话'] }];
  await Promise.all([runtime.answer(callId, answers), runtime.answer(callId, answers)]);
  expect(service.sent('POST /kb/edit/answer')).toHaveLength(1);
  expect(question()).toMatchObject({ answers, state: 'answered' });
  expect(stateOf()?.error).toBe('');
});

test('reports a turn that could not be stopped, until it is', async () => {
  const { runtime, stateOf, say } = openClient();
  await say('先问我');
  await until(() => expect(stateOf()?.journal.running).toBe(true));
  service.faults.add({ path: '/kb/edit/cancel', status: 500, times: 1 });
  await runtime.stop();
  expect(stateOf()).toMatchObject({ error: '请求没有完成，请稍后重试', journal: { running: true } });
  await runtime.stop();
  expect(stateOf()?.error).toBe('');
});

test('a request waits for a pending stop, which would end it too', async () => {
  const { runtime, texts, say, done } = openClient();
  await say('改短一点');
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  service.faults.add({ path: '/kb/edit/cancel', slow: 10_000, times: 1 });
  void runtime.stop();
  void say('再补一句：两年质保');
  const sent = () => service.sent('POST /kb/edit/prompt').length;
  await vi.advanceTimersByTimeAsync(9000);
  expect(sent()).toBe(1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(sent()).toBe(2);
});

test('a request that is stopped while it is sent changes nothing', async () => {
  const { runtime, texts, type, ready, done } = openClient();
  await ready();
  type('改短一点');
  service.faults.add({ path: '/kb/edit/prompt', slow: 1000, times: 1 });
  const sent = runtime.send();
  await until(() => expect(texts()).toContain('user 改短一点'));
  await runtime.stop();
  await vi.advanceTimersByTimeAsync(1000);
  await sent;
  await until(() => expect(texts()).toContain('notice 已停止'));
  await done();
  expect(texts()).not.toContain(SAVED);
});

test('stopping a request that is refused does not stop a later one from another window', async () => {
  const { runtime, stateOf, texts, type, ready } = openClient();
  await ready();
  type('改短一点');
  service.faults.add({ path: '/kb/edit/prompt', slow: 1000, status: 400, times: 1 });
  const sent = runtime.send();
  await until(() => expect(texts()).toContain('user 改短一点'));
  await runtime.stop();
  await vi.advanceTimersByTimeAsync(1000);
  await sent;
  expect(stateOf()?.draft.text).toBe('改短一点');
  await sendPrompt('company_profile', 'elsewhere', '补一句：两年质保');
  await until(() => expect(texts()).toContain(SAVED));
});
