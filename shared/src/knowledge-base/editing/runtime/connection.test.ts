import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { send } from '../../../../../service/knowledge-base/editing/listeners';
import { editSessions } from '../../../../../service/knowledge-base/editing/records';
import { testService } from '../../../../../service/testing';
import {
  closeClients,
  CUSTOMER,
  documentView,
  openClient,
  PROFILE,
  SAVED,
  until,
  wikiView,
} from '../testing/edit-client';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.useFakeTimers());
afterEach(closeClients);

test('closes the panel if editing is disabled', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 403, code: 'edit_disabled' });
  const { runtime, toast } = openClient();
  await until(() => expect(runtime.panel.getState()).toMatchObject({ disabled: true }));
  expect(toast).toHaveBeenCalledWith('修改功能暂时不可用');
  runtime.setView(CUSTOMER);
  expect(runtime.panel.getState()).toMatchObject({ target: null });
});

test('loads older messages without duplicates, also after a failure', async () => {
  const { runtime, stateOf, ready } = openClient(wikiView('公司介绍'));
  const messages = () => stateOf('wiki')?.rows.length;
  await ready('wiki');
  expect(messages()).toBe(40);
  service.faults.add({ path: '/kb/edit/history', status: 400, times: 1 });
  await runtime.loadOlder();
  expect(stateOf('wiki')?.error).toBe('请求没有完成，请稍后重试');
  await Promise.all([runtime.loadOlder(), runtime.loadOlder()]);
  expect([messages(), stateOf('wiki')?.error]).toEqual([80, '']);
  await runtime.loadOlder();
  expect([messages(), stateOf('wiki')?.journal.hasMore]).toEqual([90, false]);
});

test('loads results that were saved while disconnected', async () => {
  service.faults.add({ path: '/kb/edit/events', offline: true });
  const { stateOf, say, texts, onPublished } = openClient();
  await say('改短一点');
  service.clock.advance(20_000);
  expect(texts()).toEqual(['user 改短一点']);
  expect(stateOf()?.connection).toBe('reconnecting');
  await vi.advanceTimersByTimeAsync(40_000);
  expect(stateOf()?.error).toBe('');
  service.faults.clear();
  await until(() => expect(texts().at(-1)).toBe(SAVED));
  expect(onPublished).toHaveBeenCalledOnce();
});

test.each([
  ['its conversation', false],
  ['the one that has replaced it', true],
])('reloads a changed page once %s has loaded', async (_, isReplaced) => {
  const first = openClient();
  await first.say('改短一点');
  await until(() => expect(first.texts()).toContain(SAVED));
  if (isReplaced) await first.runtime.newChat();
  first.runtime.leavePage();
  const { ready, onPublished } = openClient();
  await ready();
  expect(onPublished).toHaveBeenCalledOnce();
});

test('reloads the page after a request that was running when the client restarted, also with a closed panel', async () => {
  const { owner, say } = openClient();
  await say('改短一点');
  closeClients();
  const { texts, onPublished } = openClient({ ...PROFILE, open: false }, owner);
  await until(() => expect(texts()).toContain(SAVED));
  expect(onPublished).toHaveBeenLastCalledWith('company_profile');
});

test('reloads a document that the conversation about the wiki has changed', async () => {
  const { ready, onPublished } = openClient(wikiView('公司介绍'));
  await ready('wiki');
  const session = service.world.get(editSessions).findLast(({ role }) => role === 'wiki');
  send(service.world, session?.id ?? '', { type: 'edit.published', role: 'wiki', kind: 'company_profile' });
  await until(() => expect(onPublished).toHaveBeenLastCalledWith('company_profile'));
});

/** Runs a whole conversation whose stream breaks once after the given number of frames. */
async function talk(cutAfter?: number) {
  service.reset();
  service.signIn('complete');
  const { runtime, stateOf, texts, say, done } = openClient();
  await runtime.newChat();
  if (cutAfter !== undefined) service.faults.add({ path: '/kb/edit/events', cutAfter, times: 1 });
  await say('先问我，再改短一点');
  const question = () => stateOf()?.rows.find((row) => row.kind === 'question');
  await until(() => expect(question()).toBeDefined());
  await runtime.answer(question()?.callId ?? '', [{ id: 'length', selected: ['一句话'] }]);
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  runtime.leavePage();
  return stateOf()?.rows.map((row) => ({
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

test('continues with the new conversation of another window and applies its results', async () => {
  const here = openClient();
  await here.say('改短一点');
  await until(() => expect(here.texts()).toContain(SAVED));
  const other = openClient();
  await other.ready();
  await other.runtime.newChat();
  await until(() => expect(here.texts()).toEqual([]));
  here.onPublished.mockClear();
  await here.say('再补一句：两年质保');
  await until(() => expect(here.texts()).toContain(SAVED));
  expect(here.texts().filter((text) => text === SAVED)).toHaveLength(1);
  expect(here.onPublished).toHaveBeenCalled();
});

test('does not reconnect to a conversation that the service has lost', async () => {
  service.faults.add({ path: '/kb/edit/events', cutAfter: 3, times: 1 });
  const { stateOf, say } = openClient();
  await say('改短一点');
  await until(() => expect(stateOf()?.connection).toBe('reconnecting'));
  service.world.get(editSessions).length = 0;
  const attempts = () => service.requests.filter(({ path }) => path === '/kb/edit/events').length;
  const before = attempts();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(attempts()).toBe(before);
});

test('resyncs a conversation whose position was lost', async () => {
  const { runtime, stateOf, ready } = openClient(documentView('outreach-strategy'));
  await until(() => expect(stateOf('outreach_strategy')?.phase).toBe('resync'));
  await runtime.resync();
  await ready('outreach_strategy');
});

test('a request neither reaches nor replaces a conversation that needs a resync', async () => {
  const known = openClient();
  await known.say('第一句');
  await known.done();
  known.runtime.setView(CUSTOMER);
  await known.ready('ideal_customer_profile');
  const session = service.world.get(editSessions).findLast(({ role }) => role === 'company_profile');
  Object.assign(session ?? {}, { desynced: true });
  known.runtime.setView(PROFILE);
  for (const { runtime, stateOf, type } of [known, openClient(PROFILE, known.owner)]) {
    await until(() => expect(stateOf()?.phase).toBe('resync'));
    type('改短一点');
    await runtime.send();
    expect(stateOf()).toMatchObject({ draft: { text: '改短一点' }, error: '对话需要重新同步，同步后再发' });
  }
  await known.runtime.resync();
  await known.ready();
  expect(known.stateOf()?.error).toBe('');
  expect(known.texts()).toContain('user 第一句');
});

test('clears the offline message once the service responds again', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 503, code: 'runtime_offline', times: 1 });
  const { runtime, stateOf } = openClient();
  const OFFLINE = '整理服务未连接；阅读不受影响，修改暂时不可用。';
  await until(() => expect(stateOf()).toMatchObject({ error: OFFLINE, connection: 'offline' }));
  runtime.setView({ ...PROFILE, open: false });
  runtime.setView(PROFILE);
  await until(() => expect(stateOf()).toMatchObject({ phase: 'ready', error: '', connection: 'idle' }));
});

test('retries to load a conversation', async () => {
  const { runtime, owner, say, done } = openClient();
  await say('第一句');
  await done();
  runtime.leavePage();
  service.faults.add({ path: '/kb/edit/session', status: 503, times: 1 });
  const { stateOf, texts } = openClient(PROFILE, owner);
  await until(() => expect(stateOf()?.error).not.toBe(''));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(texts()).toContain('user 第一句');
  expect(stateOf()?.error).toBe('');
});

test('sends a request although its conversation could not be loaded before', async () => {
  const { runtime, stateOf, texts, say, done, ready } = openClient();
  await say('第一句');
  await done();
  runtime.setView(CUSTOMER);
  await ready('ideal_customer_profile');
  service.faults.add({ path: '/kb/edit/session', status: 429, times: 1 });
  runtime.setView(PROFILE);
  await until(() => expect(stateOf()?.error).not.toBe(''));
  await say('改短一点');
  await until(() => expect(texts().at(-1)).toBe(SAVED));
  expect(texts()).toContain('user 改短一点');
});

test('shows the answer to the first request although the conversation could not be loaded before', async () => {
  service.faults.add({ path: '/kb/edit/session', status: 429, times: 1 });
  const { stateOf, texts, say } = openClient();
  await until(() => expect(stateOf()?.phase).toBe('failed'));
  await say('改短一点');
  await until(() => expect(texts().at(-1)).toBe(SAVED));
});
