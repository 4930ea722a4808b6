import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { editSessions } from '../../../../../service/knowledge-base/editing/records';
import { testService } from '../../../../../service/testing';
import { getKnowledgeBaseFileVersions, restoreKnowledgeBaseFileVersion } from '../../api/client';
import type { EditQuote } from '../quotes/quote';
import { emptyDraft } from '../request/draft';
import { readEditSession, sendPrompt, startEditSession } from '../service';
import { requestStorageOf } from '../storage';
import {
  closeClients,
  CUSTOMER,
  openClient,
  passStartDeadline,
  PROFILE,
  SAVED,
  until,
} from '../testing/edit-client';
import type { EditRuntime } from './create-edit-runtime';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.useFakeTimers());
afterEach(closeClients);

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

/** The service accepts the next request, but does not carry it out. */
const loseNextRequest = () => service.faults.add({ path: '/kb/edit/prompt', body: { data: {} }, times: 1 });

test('removes a restored request from the draft if it starts after all', async () => {
  const { stateOf, texts, say, done } = openClient();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('价格都加 10%');
  await passStartDeadline();
  expect(stateOf()).toMatchObject({ error: '这一轮没处理成功，请重新发送', draft: { text: '价格都加 10%' } });
  await sendPrompt('company_profile', 'late', '价格都加 10%');
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  expect(stateOf()).toMatchObject({ error: '', draft: { text: '' } });
});

test('restores an accepted request that never starts at the beginning of the draft of its page', async () => {
  const { runtime, stateOf, type, say, ready, done } = openClient();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('再试一次');
  type('还有一句');
  runtime.setView(CUSTOMER);
  await ready('ideal_customer_profile');
  await passStartDeadline();
  runtime.setView(PROFILE);
  await until(() => expect(stateOf()?.draft.text).toBe('再试一次\n还有一句'));
  expect(stateOf('ideal_customer_profile')?.draft.text).toBe('');
  expect(stateOf()?.error).toBe('这一轮没处理成功，请重新发送');
});

test('keeps tracking an accepted request after a restart, and keeps the draft', async () => {
  const { owner, type, say, done } = openClient();
  await say('第一句');
  await done();
  loseNextRequest();
  await say('再试一次');
  type('还有一句');
  closeClients();
  sessionStorage.clear();
  const { stateOf, texts } = openClient(PROFILE, owner);
  await until(() => expect(texts().at(-1)).toBe('user 再试一次'));
  expect(stateOf()?.draft.text).toBe('还有一句');
  await passStartDeadline();
  expect(stateOf()?.draft.text).toBe('再试一次\n还有一句');
});

test('keeps an unfinished request although another one fails before its conversation has loaded', async () => {
  const { owner, stateOf, say } = openClient();
  await say('先问我，再改短一点');
  await until(() => expect(stateOf()?.journal.running).toBe(true));
  await vi.advanceTimersByTimeAsync(40_000);
  closeClients();
  service.faults.add({ path: '/kb/edit/session', status: 503 });
  const next = openClient(PROFILE, owner);
  await next.say('另一句');
  await vi.advanceTimersByTimeAsync(1000);
  service.faults.clear();
  // Another window starts a new conversation.
  await startEditSession('company_profile');
  await vi.advanceTimersByTimeAsync(20_000);
  await until(() => expect(next.stateOf()?.draft.text).toBe('先问我，再改短一点\n另一句'));
});

test('does not take older entries for the answer to a request sent before they have loaded', async () => {
  const { runtime, owner, say, done } = openClient();
  await say('第一句');
  await done();
  runtime.leavePage();
  service.faults.add({ path: '/kb/edit/session', status: 503, times: 1 });
  loseNextRequest();
  const next = openClient(PROFILE, owner);
  await next.say('价格都加 10%');
  expect(next.stateOf()?.draft.text).toBe('');
  await passStartDeadline();
  expect(next.stateOf()).toMatchObject({
    error: '这一轮没处理成功，请重新发送',
    draft: { text: '价格都加 10%' },
  });
});

test('removes a request that arrived during a restart from the draft, and keeps text typed after it', async () => {
  const { owner, type, say, done, runtime } = openClient();
  await say('第一句');
  await done();
  service.faults.add({ path: '/kb/edit/prompt', cutAfter: 0, times: 2 });
  await say('价格都加 10%');
  type('价格都加 10%，还有一句');
  runtime.leavePage();
  const { stateOf, texts } = openClient(PROFILE, owner);
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  await until(() => expect(stateOf()?.draft.text).toBe('，还有一句'));
});

test('removes a request from the draft if it starts after the page was reopened', async () => {
  const { owner, say, done, type, runtime } = openClient();
  await say('第一句');
  await done();
  type('价格都加 10%');
  service.faults.add({ path: '/kb/edit/prompt', slow: 400, times: 1 });
  service.faults.add({ path: '/kb/edit/events', slow: 500, times: 1 });
  void runtime.send();
  runtime.leavePage();
  const { stateOf, texts } = openClient(PROFILE, owner);
  await until(() => expect(texts()).toContain('user 价格都加 10%'));
  await until(() => expect(stateOf()?.draft.text).toBe(''));
});

test('a late request leaves the text field although an edited version of it has failed since', async () => {
  const { stateOf, texts, say, done, type, runtime } = openClient();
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
  expect(stateOf()?.draft.text).toBe('，还有一句');
});

test('a refused request and the next one keep all their quotes after a restart', async () => {
  const { runtime, owner, stateOf, ready } = openClient();
  await ready();
  const quotes = [1, 2, 3, 4, 5].map((startOffset) => ({ ...PASSAGE, startOffset }));
  service.faults.add({ path: '/kb/edit/prompt', status: 400, times: 1 });
  runtime.updateDraft({ text: '改短', quotes: quotes.slice(0, 3) });
  const sent = runtime.send();
  runtime.updateDraft({ text: '补一句', quotes: quotes.slice(3) });
  await sent;
  closeClients();
  expect([stateOf()?.draft, openClient(PROFILE, owner).stateOf()?.draft]).toMatchObject([
    { quotes },
    { quotes },
  ]);
});

test('does not delete the stored draft of another window', async () => {
  const { runtime, owner, type, say } = openClient();
  const others = JSON.stringify({ schema: 1, text: '另一个窗口里的话', quotes: [] });
  await say('第一句');
  type('再改短一点');
  const key = `vostrel.edit.draft.v1.${owner}.company_profile`;
  localStorage.setItem(key, others);
  runtime.updateDraft(emptyDraft());
  expect(localStorage.getItem(key)).toBe(others);
});

/** After this, the service saves changes only in a new conversation. */
async function restoreOlderVersion({ say, texts, done }: ReturnType<typeof openClient>): Promise<string> {
  await say('改短一点');
  await until(() => expect(texts()).toContain(SAVED));
  await done();
  service.clock.advance(60_000);
  const path = PROFILE.target?.pagePath ?? '';
  const listed = await getKnowledgeBaseFileVersions(path);
  const older = listed.success && listed.data.versions.find(({ current }) => !current);
  await restoreKnowledgeBaseFileVersion(path, older ? older.id : '');
  return path;
}

/** Adds these entries 50 times: more than a snapshot contains. */
function extendLog(...types: string[]): void {
  const log = service.world.get(editSessions).findLast(({ role }) => role === 'company_profile')?.log ?? [];
  for (const type of Array.from({ length: 50 }, () => types).flat())
    log.push({ type, seq: log.length + 1, time: service.world.time(), data: {} });
}

test('a request that needs a new conversation waits for it, also after many other turns', async () => {
  const first = openClient();
  await restoreOlderVersion(first);
  await first.say('再补一句质保');
  await until(() => expect(first.texts().at(-1)).toMatch(/请开新对话$/));
  await first.done();
  closeClients();
  extendLog('turn/start', 'assistant/message', 'turn/end');
  const { runtime, stateOf, ready } = openClient(PROFILE, first.owner);
  await ready();
  await passStartDeadline();
  expect(stateOf()).toMatchObject({ error: '', draft: { text: '' } });
  await runtime.newChat();
  expect(stateOf()?.draft.text).toBe('再补一句质保');
});

test('a new conversation returns the request of a long turn that was running when the client restarted', async () => {
  const { owner, stateOf, say } = openClient();
  await say('先问我，再改短一点');
  await until(() => expect(stateOf()?.journal.running).toBe(true));
  closeClients();
  extendLog('tool/call', 'tool/result');
  const next = openClient(PROFILE, owner);
  await next.ready();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(next.stateOf()?.journal.running).toBe(true);
  expect(next.texts()[0]).toBe('user 先问我，再改短一点');
  await next.runtime.newChat();
  expect(next.stateOf()?.draft.text).toBe('先问我，再改短一点');
});

test('a request that never starts returns although the start of the turn before it cannot be loaded', async () => {
  const { owner, say, done } = openClient();
  await say('第一句');
  await done();
  closeClients();
  extendLog('tool/call', 'tool/result');
  service.faults.add({ path: '/kb/edit/history', status: 500 });
  loseNextRequest();
  const next = openClient(PROFILE, owner);
  await next.say('价格都加 10%');
  await passStartDeadline();
  expect(next.stateOf()?.draft.text).toBe('价格都加 10%');
});

const STATES = ['sending', 'accepted', 'started', 'interrupted', 'stale'] as const;

test.each([
  {
    conversation: 'does not show them',
    said: '第一句',
    isReplaced: false,
    returned: ['sending', 'accepted', 'interrupted'],
    kept: ['stale'],
  },
  {
    conversation: 'has finished them',
    said: STATES.join('\n'),
    isReplaced: false,
    returned: [],
    kept: ['stale'],
  },
  {
    conversation: 'was never started',
    said: '',
    isReplaced: false,
    returned: ['sending', 'accepted', 'interrupted'],
    kept: ['stale'],
  },
  { conversation: 'was replaced', said: '第一句', isReplaced: true, returned: STATES, kept: [] },
])(
  'after a restart, requests return to the text field or are done if their conversation $conversation',
  async ({ said, isReplaced, returned, kept }) => {
    const { owner, stateOf, say, done } = openClient();
    await say(said);
    await done();
    const sessionId = isReplaced ? 'earlier' : (stateOf()?.journal.sessionId ?? null);
    closeClients();
    const { readTickets, writeTickets } = requestStorageOf(owner);
    const ticketIn = (state: (typeof STATES)[number]) => {
      const draft = { text: state, quotes: [] };
      return { id: state, text: state, draft, sessionId, after: 0, time: Date.now(), state };
    };
    writeTickets('company_profile', STATES.map(ticketIn));
    const next = openClient(PROFILE, owner);
    await next.ready();
    await passStartDeadline();
    expect(new Set(next.stateOf()?.draft.text.split('\n').filter(Boolean))).toEqual(new Set(returned));
    expect(readTickets('company_profile').map(({ id }) => id)).toEqual(kept);
  },
);

test.each(['accepted', 'running', 'stopped'])(
  'a request that was %s when the client closed does not return after many later turns',
  async (state) => {
    const { owner, stateOf, say, runtime } = openClient();
    await say('先问我，再改短一点');
    if (state !== 'accepted') await until(() => expect(stateOf()?.journal.running).toBe(true));
    if (state === 'stopped') await runtime.stop();
    closeClients();
    service.clock.advance(200_000);
    // The service continues the turn on its next request.
    await readEditSession('company_profile');
    extendLog('turn/start', 'assistant/message', 'turn/end');
    const next = openClient(PROFILE, owner);
    await next.ready();
    await passStartDeadline();
    expect(next.stateOf()).toMatchObject({ error: '', draft: { text: '' } });
  },
);

test('moves a request with its quotes to the draft of the new conversation that it needs', async () => {
  const client = openClient();
  const { runtime, stateOf, texts, done } = client;
  const path = await restoreOlderVersion(client);
  client.onPublished.mockClear();
  const draft = { text: '再补一句质保', quotes: [{ ...PASSAGE, pagePath: path }] };
  runtime.updateDraft(draft);
  await runtime.send();
  await until(() => expect(texts().at(-1)).toMatch(/请开新对话$/));
  // The page may show the text from before.
  expect(client.onPublished).toHaveBeenCalledOnce();
  await done();
  await runtime.commitAction('new-chat');
  expect([texts(), stateOf()?.draft]).toMatchObject([[], draft]);
  // It is suggested only once.
  runtime.updateDraft(emptyDraft());
  await runtime.newChat();
  expect(stateOf()?.draft).toMatchObject(emptyDraft());
});

test.each([
  ['is being carried out', async () => undefined],
  ['was stopped', (runtime: EditRuntime) => runtime.stop()],
])('moves the request that %s to the draft of a new conversation, with its quotes', async (_, before) => {
  const { runtime, stateOf, texts, ready, done } = openClient();
  await ready();
  const draft = {
    text: '先问我，再改短一点',
    quotes: [{ ...PASSAGE, pagePath: PROFILE.target?.pagePath ?? '' }],
  };
  runtime.updateDraft(draft);
  await runtime.send();
  await until(() => expect(stateOf()?.journal.running).toBe(true));
  await before(runtime);
  await runtime.newChat();
  await done();
  expect([texts(), stateOf()?.draft]).toMatchObject([[], draft]);
});

test('a new conversation stops tracking the old request and keeps its text in the draft', async () => {
  const { runtime, stateOf, type, say } = openClient();
  loseNextRequest();
  await say('改短一点');
  type('草稿');
  await runtime.newChat();
  await passStartDeadline();
  expect(stateOf()).toMatchObject({ error: '', draft: { text: '改短一点\n草稿' } });
});

test.each([
  { to: 'old', text: '先问我，再改短一点', delayed: 'response', remainsIn: 'draft' },
  { to: 'new', text: '改短一点', delayed: 'request', remainsIn: 'conversation' },
])(
  'a request that reaches the $to conversation while a new one starts is then only in the $remainsIn',
  async ({ text, delayed, remainsIn }) => {
    const { runtime, stateOf, texts, type, ready, done } = openClient();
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
    expect(stateOf()?.draft.text).toBe(remainsIn === 'draft' ? text : '');
  },
);
