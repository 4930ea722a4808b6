import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { editSessions } from '../../../../../service/knowledge-base/editing/records';
import { testService } from '../../../../../service/testing';
import {
  getKnowledgeBaseFileVersions,
  getKnowledgeBasePage,
  restoreKnowledgeBaseFileVersion,
} from '../../api/client';
import type { EditQuote } from '../quotes/quote';
import { emptyDraft, withText } from '../request/draft';
import { roleOfRoute, type EditRole } from '../roles';
import { sendPrompt, startEditSession } from '../service';
import { createEditRuntime, type EditRuntime } from './create-edit-runtime';
import { requestStorageOf } from '../storage';

const service = testService({ as: 'complete' });
const overview = { deliverables: [{ kind: 'company_profile' }, { kind: 'ideal_customer_profile' }] };
const document = (slug: string) => ({
  target: roleOfRoute({ pagePath: null, deliverableSlug: slug }, overview),
  open: true,
});
const PROFILE = document('company-profile');
const CUSTOMER = document('ideal-customer-profile');

const PASSAGE: EditQuote = {
  exact: '宁波',
  prefix: '',
  suffix: '',
  headingText: null,
  sectionOrder: 0,
  startOffset: 0,
  endOffset: 2,
  role: 'company_profile',
  pagePath: '',
};

/** Each ends a client: what it was doing has no further effect. */
const closers: (() => void)[] = [];
const closeAll = () => closers.splice(0).forEach((close) => close());
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  closeAll();
});

let users = 0;
function start(view = PROFILE, owner = `user-${(users += 1)}`) {
  const onPublished = vi.fn();
  const toast = vi.fn();
  const storage = requestStorageOf(owner);
  const runtime = createEditRuntime({ storage, onPublished, toast });
  closers.push(() => {
    Object.assign(storage, {
      writeDraft: () => undefined,
      writeTickets: () => undefined,
      readTickets: () => [],
    });
    runtime.leavePage();
  });
  runtime.setView(view);
  const of = (role: EditRole = 'company_profile') => runtime.panel.getState().roles[role];
  const type = (text: string) => runtime.updateDraft(withText(of()?.draft ?? emptyDraft(), text));
  const texts = (role?: EditRole) =>
    of(role)?.rows.map(
      (row) => `${row.kind} ${'text' in row ? row.text : 'title' in row ? row.title : ''}`,
    ) ?? [];
  const ready = (role?: EditRole) => until(() => expect(of(role)?.phase).toBe('ready'));
  const done = () =>
    until(() => expect(of()).toMatchObject({ journal: { running: false }, pendingUser: null }));
  const say = async (text: string) => {
    // Also if the conversation could not be loaded.
    await until(() => expect(of()?.phase).toMatch(/ready|failed/));
    type(text);
    await runtime.send();
  };
  return { runtime, owner, of, type, texts, ready, done, say, onPublished, toast };
}

/** Advances the time until the check passes. */
async function until(check: () => void): Promise<void> {
  for (let tries = 0; tries < 200; tries++) {
    try {
      check();
      return;
    } catch {
      await vi.advanceTimersByTimeAsync(50);
    }
  }
  check();
}

const SAVED = 'commit 已保存到知识库';

/** The service accepts the next request, but does not carry it out. */
const loseNextRequest = () => service.faults.add({ path: '/kb/edit/prompt', body: { data: {} }, times: 1 });
/** Waits until a request that has not started counts as failed. */
const passStartDeadline = () => vi.advanceTimersByTimeAsync(150_000);

test('shows a request at once and keeps text typed while it is sent', async () => {
  const { runtime, of, type, texts, ready, onPublished } = start();
  await ready();
  type('改短一点');
  const sent = runtime.send();
  type('再补一句质保');
  await until(() => expect(texts()).toContain('user 改短一点'));
  await sent;
  expect(of()?.draft.text).toBe('再补一句质保');
  await until(() => expect(texts()).toContain(SAVED));
  expect(texts().filter((text) => text.startsWith('user'))).toEqual(['user 改短一点']);
  expect(onPublished).toHaveBeenCalledWith('company_profile');
});

test('names the steps in a document that is opened after the names were loaded', async () => {
  const presentations = [{ wireName: 'kb_sandbox_read', title: '通读档案', kind: 'read' }];
  service.faults.add({ path: '/kb/edit/presentations', body: { data: { presentations } } });
  const { runtime, texts, ready, say } = start();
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
  const { texts, ready, runtime, type } = start({
    target: roleOfRoute({ pagePath: path, deliverableSlug: null }, overview),
    open: true,
  });
  await getKnowledgeBasePage('/wiki/产品/磁吸轨道灯.md');
  await ready('wiki');
  type('把这一页的第二段改成「整批更换」');
  await runtime.send();
  await until(() => expect(texts('wiki')).toContain(SAVED));
  const page = await getKnowledgeBasePage(path);
  expect(page.success && (page.data.content ?? page.data.markdown)).toContain('整批更换');
});

test.each([1, 2])('carries out a request once after %d lost responses', async (times) => {
  const { runtime, of, texts, say, done } = start();
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, times });
  await say('改短一点');
  // The text stays in the draft while the outcome is unknown.
  expect(of()?.draft.text).toBe(times === 1 ? '' : '改短一点');
  if (times === 2) await runtime.send();
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(of()).toMatchObject({ error: '', draft: { text: '' } });
  expect(texts().filter((text) => text.startsWith('user'))).toEqual(['user 改短一点']);
});

test.each([true, false])(
  'carries out a request once if the panel is closed while sending and the request is sent again (after earlier messages: %s)',
  async (hasTalked) => {
    const { runtime, owner, ready, type, say, done } = start();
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
    const next = start(PROFILE, owner);
    await next.ready();
    await vi.advanceTimersByTimeAsync(2000);
    void next.runtime.send();
    next.type(`${next.of()?.draft.text}，还有一句`);
    await vi.advanceTimersByTimeAsync(5000);
    expect(next.texts().filter((text) => text.includes('10%'))).toEqual(['user 价格都加 10%']);
    expect(next.of()?.draft.text).toBe('，还有一句');
  },
);

test('a request that appears during its retry has not failed', async () => {
  const { runtime, of, texts, ready, type } = start();
  await ready();
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, times: 1 });
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, slow: 3000, times: 1 });
  type('改短一点');
  void runtime.send();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(texts()).toContain('user 改短一点');
  expect(of()).toMatchObject({ error: '', draft: { text: '' }, sending: null });
});

test('keeps an undelivered request despite an equal earlier message and one from another window', async () => {
  const { of, texts, say, done } = start();
  await say('再短一点');
  await done();
  service.faults.add({ path: '/kb/edit/prompt', offline: true, times: 2 });
  await say('再短一点');
  await sendPrompt('company_profile', 'elsewhere', '补一句质保');
  await until(() => expect(texts()).toContain('user 补一句质保'));
  await done();
  expect(of()).toMatchObject({ error: expect.stringMatching(/./), draft: { text: '再短一点' } });
});

test('reports a turn that could not be stopped', async () => {
  const { runtime, of, say } = start();
  await say('先问我');
  await until(() => expect(of()?.journal.running).toBe(true));
  service.faults.add({ path: '/kb/edit/cancel', status: 500 });
  await runtime.stop();
  expect(of()).toMatchObject({ error: '请求没有完成，请稍后重试', journal: { running: true } });
});

test('removes a restored request from the draft if it starts after all', async () => {
  const { of, texts, say, done } = start();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('价格都加 10%');
  await passStartDeadline();
  expect(of()).toMatchObject({ error: '这一轮没处理成功，请重新发送', draft: { text: '价格都加 10%' } });
  await sendPrompt('company_profile', 'late', '价格都加 10%');
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  expect(of()).toMatchObject({ error: '', draft: { text: '' } });
});

test('moves a request with its quotes to the draft of the new conversation that it needs', async () => {
  const { runtime, of, texts, say, done } = start();
  await say('改短一点');
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  service.clock.advance(60_000);
  const path = PROFILE.target?.pagePath ?? '';
  const listed = await getKnowledgeBaseFileVersions(path);
  const older = listed.success && listed.data.versions.find(({ current }) => !current);
  await restoreKnowledgeBaseFileVersion(path, older ? older.id : '');

  const draft = { text: '再补一句质保', quotes: [{ ...PASSAGE, pagePath: path }] };
  runtime.updateDraft(draft);
  await runtime.send();
  await until(() => expect(texts().at(-1)).toMatch(/请开新对话$/));
  await done();
  await runtime.commitAction('new-chat');
  expect([texts(), of()?.draft]).toMatchObject([[], draft]);
  // It is suggested only once.
  runtime.updateDraft(emptyDraft());
  await runtime.newChat();
  expect(of()?.draft).toMatchObject(emptyDraft());
});

test.each([
  ['is being carried out', async () => undefined],
  ['was stopped', (runtime: EditRuntime) => runtime.stop()],
])('moves the request that %s to the draft of a new conversation, with its quotes', async (_, before) => {
  const { runtime, of, texts, ready, done } = start();
  await ready();
  const draft = {
    text: '先问我，再改短一点',
    quotes: [{ ...PASSAGE, pagePath: PROFILE.target?.pagePath ?? '' }],
  };
  runtime.updateDraft(draft);
  await runtime.send();
  await until(() => expect(of()?.journal.running).toBe(true));
  await before(runtime);
  await runtime.newChat();
  await done();
  expect([texts(), of()?.draft]).toMatchObject([[], draft]);
});

test('a request waits for a pending stop, which would end it too', async () => {
  const { runtime, texts, say, done } = start();
  await say('改短一点');
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  service.faults.add({ path: '/kb/edit/cancel', slow: 10_000, times: 1 });
  void runtime.stop();
  void say('再补一句质保');
  const sent = () => service.sent('POST /kb/edit/prompt').length;
  await vi.advanceTimersByTimeAsync(9000);
  expect(sent()).toBe(1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(sent()).toBe(2);
});

test('a request that is stopped while it is sent changes nothing', async () => {
  const { runtime, texts, type, ready, done } = start();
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
  const { runtime, of, texts, type, ready } = start();
  await ready();
  type('改短一点');
  service.faults.add({ path: '/kb/edit/prompt', slow: 1000, status: 400, times: 1 });
  const sent = runtime.send();
  await until(() => expect(texts()).toContain('user 改短一点'));
  await runtime.stop();
  await vi.advanceTimersByTimeAsync(1000);
  await sent;
  expect(of()?.draft.text).toBe('改短一点');
  await sendPrompt('company_profile', 'elsewhere', '补一句质保');
  await until(() => expect(texts()).toContain(SAVED));
});

/** Runs a whole conversation whose stream breaks once after the given number of frames. */
async function talk(cutAfter?: number) {
  service.reset();
  service.signIn('complete');
  const { runtime, of, texts, say, done } = start();
  await runtime.newChat();
  if (cutAfter !== undefined) service.faults.add({ path: '/kb/edit/events', cutAfter, times: 1 });
  await say('先问我，再改短一点');
  const question = () => of()?.rows.find((row) => row.kind === 'question');
  await until(() => expect(question()).toBeDefined());
  await runtime.answer(question()?.callId ?? '', [{ id: 'length', selected: ['一句话'] }]);
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  runtime.leavePage();
  return of()?.rows.map((row) => ({
    ...row,
    key: row.kind,
    callId: '',
    seq: 0,
    time: 0,
    revisionId: '',
    changes: null,
  }));
}

test('the conversation is the same wherever the stream breaks', async () => {
  const whole = await talk();
  expect(whole).toHaveLength(6);
  for (let frames = 0; frames < 18; frames++) {
    expect(await talk(frames), `after ${frames} frames`).toEqual(whole);
  }
});

test('assigns a request to the page from which it was sent', async () => {
  const { runtime, of, type, texts, ready } = start();
  await ready();
  type('改短一点');
  const sending = runtime.send();
  runtime.setView(CUSTOMER);
  type('收窄到德国');
  await sending;
  await ready('ideal_customer_profile');
  service.clock.advance(200_000);
  await passStartDeadline();
  expect(of('ideal_customer_profile')).toMatchObject({ rows: [], error: '', draft: { text: '收窄到德国' } });
  runtime.setView(PROFILE);
  await until(() => expect(texts().at(-1)).toBe(SAVED));
  expect(of()).toMatchObject({ draft: { text: '' }, error: '' });
});

test('restores an accepted request that never starts at the beginning of the draft of its page', async () => {
  const { runtime, of, type, say, ready, done } = start();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('再试一次');
  type('还有一句');
  runtime.setView(CUSTOMER);
  await ready('ideal_customer_profile');
  await passStartDeadline();
  runtime.setView(PROFILE);
  await until(() => expect(of()?.draft.text).toBe('再试一次\n还有一句'));
  expect(of('ideal_customer_profile')?.draft.text).toBe('');
  expect(of()?.error).toBe('这一轮没处理成功，请重新发送');
});

test('keeps tracking an accepted request after a restart, and keeps the draft', async () => {
  const { owner, type, say, done } = start();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('再试一次');
  type('还有一句');
  closeAll();
  sessionStorage.clear();
  const { of, texts } = start(PROFILE, owner);
  await until(() => expect(texts().at(-1)).toBe('user 再试一次'));
  expect(of()?.draft.text).toBe('还有一句');
  await passStartDeadline();
  expect(of()?.draft.text).toBe('再试一次\n还有一句');
});

test('a new conversation stops tracking the old request and keeps its text in the draft', async () => {
  const { runtime, of, type, say } = start();
  loseNextRequest();
  await say('改短一点');
  type('草稿');
  await runtime.newChat();
  await passStartDeadline();
  expect(of()).toMatchObject({ error: '', draft: { text: '改短一点\n草稿' } });
});

test.each([
  { to: 'old', text: '先问我，再改短一点', delayed: 'response', remainsIn: 'draft' },
  { to: 'new', text: '改短一点', delayed: 'request', remainsIn: 'conversation' },
])(
  'a request that reaches the $to conversation while a new one starts is then only in the $remainsIn',
  async ({ text, delayed, remainsIn }) => {
    const { runtime, of, texts, type, ready, done } = start();
    await ready();
    const afterwards = delayed === 'response';
    service.faults.add({ path: '/kb/edit/prompt', slow: 1000, afterwards, times: 1 });
    type(text);
    const sent = runtime.send();
    await vi.advanceTimersByTimeAsync(500);
    await runtime.newChat();
    await vi.advanceTimersByTimeAsync(1000);
    await sent;
    await done();
    expect(texts().includes(`user ${text}`)).toBe(remainsIn === 'conversation');
    expect(of()?.draft.text).toBe(remainsIn === 'draft' ? text : '');
  },
);

test.each([
  ['字'.repeat(1400), /^内容太长/, undefined],
  ['改短一点', /^请求没有完成/, { path: '/kb/edit/prompt', status: 500 }],
  ['改短一点', /^整理服务未连接/, { path: '/kb/edit/session/start', status: 503, code: 'runtime_offline' }],
])('keeps a request that cannot be sent in the draft: %.4s', async (text, error, fault) => {
  const { of, say } = start();
  if (fault) service.faults.add(fault);
  await say(text);
  expect(of()).toMatchObject({ draft: { text }, rows: [], error: expect.stringMatching(error) });
});

test('continues with the new conversation of another window and applies its results', async () => {
  const here = start();
  await here.say('改短一点');
  await until(() => expect(here.texts()).toContain(SAVED));
  const other = start();
  await other.ready();
  await other.runtime.newChat();
  await until(() => expect(here.texts()).toEqual([]));
  here.onPublished.mockClear();
  await here.say('再补一句质保');
  await until(() => expect(here.texts()).toContain(SAVED));
  expect(here.texts().filter((text) => text === SAVED)).toHaveLength(1);
  expect(here.onPublished).toHaveBeenCalled();
});

test('starts a new conversation with the same request if the service has closed the old one', async () => {
  const { texts, say, done } = start();
  await say('只看看');
  await done();
  service.clock.advance(3_600_000);
  await say('改短一点');
  await until(() => expect(texts()).toContain(SAVED));
  expect(texts()).not.toContain('user 只看看');
  const [, first, second] = service.sent('POST /kb/edit/prompt') as { requestId: string }[];
  expect(first?.requestId).toBe(second?.requestId);
});

test('submits an answer once', async () => {
  const { runtime, of, say } = start();
  await say('问我');
  const question = () => of()?.rows.find((row) => row.kind === 'question');
  await until(() => expect(question()).toBeDefined());
  const callId = question()?.callId ?? '';
  const answers = [{ id: 'length', selected: ['一句话'] }];
  await Promise.all([runtime.answer(callId, answers), runtime.answer(callId, answers)]);
  expect(service.sent('POST /kb/edit/answer')).toHaveLength(1);
  expect(question()).toMatchObject({ answers, state: 'answered' });
  expect(of()?.error).toBe('');
});

test('closes the panel if editing is disabled', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 403, code: 'edit_disabled' });
  const { runtime, toast } = start();
  await until(() => expect(runtime.panel.getState()).toMatchObject({ disabled: true }));
  expect(toast).toHaveBeenCalledWith('修改功能暂时不可用');
  runtime.setView(CUSTOMER);
  expect(runtime.panel.getState()).toMatchObject({ target: null });
});

test('loads older messages without duplicates', async () => {
  const wiki = { target: roleOfRoute({ pagePath: '公司介绍', deliverableSlug: null }, {}), open: true };
  const { runtime, of, ready } = start(wiki);
  const messages = () => of('wiki')?.rows.length;
  await ready('wiki');
  expect(messages()).toBe(40);
  await Promise.all([runtime.loadOlder(), runtime.loadOlder()]);
  expect(messages()).toBe(80);
  await runtime.loadOlder();
  expect([messages(), of('wiki')?.journal.hasMore]).toEqual([90, false]);
});

test('loads results that were saved while disconnected', async () => {
  service.faults.add({ path: '/kb/edit/events', offline: true });
  const { of, say, texts, onPublished } = start();
  await say('改短一点');
  service.clock.advance(20_000);
  expect(texts()).toEqual(['user 改短一点']);
  expect(of()?.connection).toBe('reconnecting');
  await vi.advanceTimersByTimeAsync(40_000);
  expect(of()?.error).toBe('');
  service.faults.clear();
  await until(() => expect(texts().at(-1)).toBe(SAVED));
  expect(onPublished).toHaveBeenCalledOnce();
});

test('reloads the page once its conversation has loaded', async () => {
  const first = start();
  await first.say('改短一点');
  await until(() => expect(first.texts()).toContain(SAVED));
  first.runtime.leavePage();
  const { ready, onPublished } = start();
  await ready();
  expect(onPublished).toHaveBeenCalledOnce();
});

test('reports a refused request after the panel was closed, and keeps it in the draft', async () => {
  const { runtime, owner, ready, type, toast } = start();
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
  expect(start(PROFILE, owner).of()?.draft.text).toBe('改短一点');
});

test('resyncs a conversation whose position was lost', async () => {
  const strategy = { deliverables: [{ kind: 'outreach_strategy' }] };
  const route = { pagePath: null, deliverableSlug: 'outreach-strategy' };
  const { runtime, of, ready } = start({ target: roleOfRoute(route, strategy), open: true });
  await until(() => expect(of('outreach_strategy')?.phase).toBe('resync'));
  await runtime.resync();
  await ready('outreach_strategy');
});

test('a request neither reaches nor replaces a conversation that needs a resync', async () => {
  const known = start();
  await known.say('第一句');
  await known.done();
  known.runtime.setView(CUSTOMER);
  await known.ready('ideal_customer_profile');
  const session = service.world.get(editSessions).findLast(({ role }) => role === 'company_profile');
  Object.assign(session ?? {}, { desynced: true });
  known.runtime.setView(PROFILE);
  for (const { runtime, of, type } of [known, start(PROFILE, known.owner)]) {
    await until(() => expect(of()?.phase).toBe('resync'));
    type('改短一点');
    await runtime.send();
    expect(of()).toMatchObject({ draft: { text: '改短一点' }, error: '对话需要重新同步，同步后再发' });
  }
  await known.runtime.resync();
  await known.ready();
  expect(known.of()?.error).toBe('');
  expect(known.texts()).toContain('user 第一句');
});

test('clears the offline message once the service responds again', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 503, code: 'runtime_offline', times: 1 });
  const { runtime, of } = start();
  const OFFLINE = '整理服务未连接；阅读不受影响，修改暂时不可用。';
  await until(() => expect(of()).toMatchObject({ error: OFFLINE, connection: 'offline' }));
  runtime.setView({ ...PROFILE, open: false });
  runtime.setView(PROFILE);
  await until(() => expect(of()).toMatchObject({ phase: 'ready', error: '', connection: 'idle' }));
});

test('keeps an unfinished request although another one fails before its conversation has loaded', async () => {
  const { owner, of, say } = start();
  await say('先问我，再改短一点');
  await until(() => expect(of()?.journal.running).toBe(true));
  await vi.advanceTimersByTimeAsync(40_000);
  closeAll();
  service.faults.add({ path: '/kb/edit/session', status: 503 });
  const next = start(PROFILE, owner);
  await next.say('另一句');
  await vi.advanceTimersByTimeAsync(1000);
  service.faults.clear();
  // Another window starts a new conversation.
  await startEditSession('company_profile');
  await vi.advanceTimersByTimeAsync(20_000);
  await until(() => expect(next.of()?.draft.text).toBe('先问我，再改短一点\n另一句'));
});

test('a suggested request leaves a typed line that begins with it unchanged', async () => {
  const { runtime, of, texts, type, ready } = start();
  await ready();
  type('再试一次，这次用英文');
  await runtime.commitAction('retry');
  expect([texts(), of()?.draft.text]).toEqual([['user 再试一次'], '再试一次，这次用英文']);
});

test('does not delete the stored draft of another window', async () => {
  const { runtime, owner, type, say } = start();
  const others = JSON.stringify({ schema: 1, text: '另一个窗口里的话', quotes: [] });
  await say('第一句');
  type('再改短一点');
  const key = `vostrel.edit.draft.v1.${owner}.company_profile`;
  localStorage.setItem(key, others);
  runtime.updateDraft(emptyDraft());
  expect(localStorage.getItem(key)).toBe(others);
});

test('retries to load a conversation', async () => {
  const { runtime, owner, say, done } = start();
  await say('第一句');
  await done();
  runtime.leavePage();
  service.faults.add({ path: '/kb/edit/session', status: 503, times: 1 });
  const { of, texts } = start(PROFILE, owner);
  await until(() => expect(of()?.error).not.toBe(''));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(texts()).toContain('user 第一句');
  expect(of()?.error).toBe('');
});

test('sends a request although its conversation could not be loaded before', async () => {
  const { runtime, of, texts, say, done, ready } = start();
  await say('第一句');
  await done();
  runtime.setView(CUSTOMER);
  await ready('ideal_customer_profile');
  service.faults.add({ path: '/kb/edit/session', status: 429, times: 1 });
  runtime.setView(PROFILE);
  await until(() => expect(of()?.error).not.toBe(''));
  await say('改短一点');
  await until(() => expect(texts().at(-1)).toBe(SAVED));
  expect(texts()).toContain('user 改短一点');
});

test('shows the answer to the first request although the conversation could not be loaded before', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 429, times: 1 });
  const { of, texts, say } = start();
  await until(() => expect(of()?.phase).toBe('failed'));
  await say('改短一点');
  await until(() => expect(texts().at(-1)).toBe(SAVED));
});

test('does not take older entries for the answer to a request sent before they have loaded', async () => {
  const { runtime, owner, say, done } = start();
  await say('第一句');
  await done();
  runtime.leavePage();
  service.faults.add({ path: '/kb/edit/session', status: 503, times: 1 });
  loseNextRequest();
  const next = start(PROFILE, owner);
  await next.say('价格都加 10%');
  expect(next.of()?.draft.text).toBe('');
  await passStartDeadline();
  expect(next.of()).toMatchObject({ error: '这一轮没处理成功，请重新发送', draft: { text: '价格都加 10%' } });
});

test('removes a request that arrived during a restart from the draft, and keeps text typed after it', async () => {
  const { owner, type, say, done, runtime } = start();
  await say('第一句');
  await done();
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, times: 2 });
  await say('价格都加 10%');
  type('价格都加 10%，还有一句');
  runtime.leavePage();
  const { of, texts } = start(PROFILE, owner);
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  await until(() => expect(of()?.draft.text).toBe('，还有一句'));
});

test('removes a request from the draft if it starts after the page was reopened', async () => {
  const { owner, say, done, type, runtime } = start();
  await say('第一句');
  await done();
  type('价格都加 10%');
  service.faults.add({ path: '/kb/edit/prompt', slow: 400, times: 1 });
  service.faults.add({ path: '/kb/edit/events', slow: 500, times: 1 });
  void runtime.send();
  runtime.leavePage();
  const { of, texts } = start(PROFILE, owner);
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  await until(() => expect(of()?.draft.text).toBe(''));
});

test('a late request leaves the text field although an edited version of it has failed since', async () => {
  const { of, texts, say, done, type, runtime } = start();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('价格都加 10%');
  await passStartDeadline();
  type('价格都加 10%，还有一句');
  service.faults.add({ path: '/kb/edit/prompt', offline: true, times: 2 });
  await runtime.send();
  await sendPrompt('company_profile', 'late', '价格都加 10%');
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  await done();
  expect(of()?.draft.text).toBe('，还有一句');
});
