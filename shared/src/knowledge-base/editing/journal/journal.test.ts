/*
 * Feeds frames through `applyFrame` one after another and compares mainly the rows that `rowsOf`
 * makes of the resulting journal, so log, streamed text, questions and commits are checked
 * together as the user would see them. Small builders make the frames. `applyAll` starts from an
 * empty journal or from one of an earlier step, counts each null result as a gap and then goes on
 * with the journal from before it.
 */
import { expect, test } from 'vitest';
import { rowsOf } from '../rows/rows';
import { emptyDraft } from '../request/draft';
import type { SendTicket } from '../request/send-ticket';
import { applyFrame, prependHistory } from './apply-frame';
import type { EditFrame } from './frames';
import { createJournal, type EditJournal } from './journal';

const event = (seq: number, type: string, data: object = {}): EditFrame => ({
  type: 'event',
  event: { type, seq, data },
});
const userText = (text: string) => ({ source: { kind: 'user' }, content: [{ type: 'text', text }] });
const snapshot = (cursor: number, more: object = {}): EditFrame => ({ type: 'snapshot', cursor, ...more });
const delta = (seq: number, text: string, turn = 1): EditFrame => ({
  type: 'assistant-delta',
  seq,
  text,
  turn,
  step: 1,
});

/**
 * Rows without a text are compared by their kind alone. The null means that no request is pending.
 */
const textsOf = (journal: EditJournal) =>
  rowsOf(journal, null).map((row) => ('text' in row ? `${row.kind} ${row.text}` : row.kind));
function applyAll(frames: EditFrame[], from: EditJournal = createJournal({ role: 'wiki' })) {
  let journal = from;
  let gaps = 0;
  for (const frame of frames) {
    const next = applyFrame(journal, frame);
    if (!next) gaps += 1;
    journal = next ?? journal;
  }
  return { journal, gaps, rows: textsOf(journal) };
}

test('applies each entry once and in order, and reports gaps', () => {
  const { journal, gaps, rows } = applyAll([
    snapshot(10),
    event(10, 'user/message', userText('旧')),
    event(11, 'user/message', userText('新')),
    event(13, 'user/message', userText('后')),
    event(14, 'user/message', userText('更后')),
  ]);
  // Entry 10 is not above the cursor and is ignored. Entry 13 leaves 12 missing, and as the
  // journal stays at 11, entry 14 is a gap too: two gaps in all.
  expect([journal.lastSeq, gaps, rows]).toEqual([11, 2, ['user 新']]);
});

test('adds older entries that are not loaded yet', () => {
  const { journal } = applyAll([snapshot(10), event(11, 'user/message', userText('新'))]);
  // Entry 11 is already loaded and comes again in the response; the loaded one has to stay. The
  // entries are wrapped in `event` here, while the snapshots below list them directly.
  const older = [9, 11].map((seq) => ({
    event: { type: 'user/message', seq, data: userText(`第 ${seq} 条`) },
  }));
  const whole = prependHistory(journal, { records: older, hasMore: false });
  expect([textsOf(whole), whole.oldestSeq]).toEqual([['user 第 9 条', 'user 新'], 9]);
});

test('continues streamed text after a snapshot, without duplicates, and replaces it by the complete message', () => {
  const start = snapshot(1, { assistantStream: '改好', assistantStreamSeq: 4 });
  // Piece 4 is already part of the snapshot's text. The empty piece has the same number as the
  // real piece 6 after it, which must still be appended.
  const [outdated, empty] = [delta(4, '旧'), delta(6, '')];
  const writing = [start, outdated, delta(5, '了，'), empty, delta(6, '请看')];
  expect(applyAll(writing).rows).toEqual(['assistant 改好了，请看']);
  // Has the turn and step of the pieces, which is how the streamed text is recognised and removed.
  const whole = event(2, 'assistant/message', {
    turn: 1,
    step: 1,
    content: [{ type: 'text', text: '改好了。' }],
  });
  expect(applyAll([...writing, whole]).rows).toEqual(['assistant 改好了。']);
});

const chunk = (one: object) => ({ type: 'assistant-stream', frame: { type: 'chunk', chunk: one } });
test('never shows reasoning, nor text in the same block', () => {
  // The reasoning hides block 0, so the text sent to it afterwards is dropped. Block 1 is a new
  // one and stays visible.
  const { rows } = applyAll([
    { type: 'assistant-stream', frame: { type: 'start', attemptId: 'a' } },
    chunk({ type: 'reasoning-delta', index: 0, text: '想' }),
    chunk({ type: 'text-delta', index: 0, text: '想' }),
    chunk({ type: 'text-delta', index: 1, text: '说' }),
  ]);
  expect(rows).toEqual(['assistant 说']);
});

test('replaces a pending request by its copy in the log, not by an older message with the same text', () => {
  const old = { type: 'user/message', seq: 3, data: userText('再试一次') };
  const { journal } = applyAll([snapshot(3, { records: [old] })]);
  const pending: SendTicket = {
    id: '',
    draft: emptyDraft(),
    text: '再试一次',
    sessionId: null,
    after: 3,
    time: 0,
    state: 'accepted',
  };
  const seqs = (of: EditJournal) => rowsOf(of, pending).map((row) => row.kind === 'user' && row.seq);
  // Message 3 is not later than the ticket's `after`, 3, so the request keeps a row of its own,
  // which has no log position yet.
  expect(seqs(journal)).toEqual([3, null]);
  // Message 4 is later and has the same text, so it takes the place of the pending row.
  expect(seqs(applyAll([event(4, 'user/message', userText('再试一次'))], journal).journal)).toEqual([3, 4]);
});

test('shows a question that the log does not contain yet, until its turn is no longer loaded', () => {
  const asked = applyAll([
    event(1, 'turn/start', { turn: 1 }),
    { type: 'assistant-question', callId: 'ask', questions: [{ question: '多长？' }] },
  ]);
  expect(asked.rows).toEqual(['question']);
  const answered = [
    { type: 'assistant-question-closed', callId: 'ask', reason: 'answered' },
    event(2, 'turn/end', { turn: 1 }),
  ];
  const later = { type: 'user/message', seq: 90, data: userText('后') };
  // The loaded log now starts at 90, without the start of turn 1, so the question has no turn left
  // to be shown in.
  const end = snapshot(90, { records: [later], hasMore: true });
  expect(applyAll([...answered, end], asked.journal).rows).toEqual(['user 后']);
});

/**
 * Uses four consecutive positions: `turn(1, 1)` covers 1 to 4, so the next turn has to start at 5.
 * Any other start would be a gap or be ignored.
 */
const turn = (number: number, seq: number, name = 'kb_sandbox_write') => [
  event(seq, 'turn/start', { turn: number }),
  event(seq + 1, 'user/message', userText(`第 ${number} 轮`)),
  event(seq + 2, 'tool/call', { callId: `call-${number}`, name }),
  event(seq + 3, 'turn/end', { turn: number }),
];
/**
 * Leaves out the end, so the turn keeps running and uses three positions: 5 to 7 for a start at 5.
 */
const runningTurn = (...args: Parameters<typeof turn>) => turn(...args).slice(0, -1);
const commit = (status: string, more: object = {}) => ({ type: 'edit.commit', status, ...more });

// In the first case turn 2 is running, has edited nothing, and turn 1 has no commit, so the result
// goes back to turn 1. In the second no turn is running yet, and the result stays with turn 1.
test.each([
  ['arriving during the next turn', [...turn(1, 1), ...runningTurn(2, 5, 'kb_search'), commit('committed')]],
  ['arriving in time', [...turn(1, 1), commit('committed'), ...runningTurn(2, 5, 'kb_search')]],
])('shows the result of saving at the end of its turn: %s', (_, frames) => {
  const expected = ['user 第 1 轮', 'tool', 'commit 已保存到知识库', 'user 第 2 轮', 'tool'];
  expect(applyAll(frames).rows).toEqual(expected);
  const question = event(8, 'tool/call', { callId: 'ask', name: 'ask_user_question' });
  // Turn 1 has its commit by now, so this one goes to turn 2, although that has not edited
  // anything.
  const resultOfNextTurn = commit('noop');
  expect(applyAll([...frames, question, resultOfNextTurn]).rows).toEqual([
    ...expected,
    'question',
    'commit 这一轮没有改动',
  ]);
});

// The number 7 has to match the text "7". In the last case the session id is missing, which fits
// any conversation, so the role alone decides.
test.each([
  [{ role: 'wiki', sessionId: 7 }, ['commit 已保存到知识库']],
  [{ role: 'wiki', sessionId: 8 }, []],
  [{ role: 'company_profile' }, []],
])('shows only results of its own conversation: %o', (scope, rows) => {
  const journal = createJournal({ role: 'wiki', sessionId: '7' });
  expect(applyAll([commit('committed', scope)], journal).rows).toEqual(rows);
});

test('assigns the result to the next turn if that has changed something', () => {
  // The tool call of turn 2 counts as an edit, which keeps the commit there even though turn 1 has
  // none.
  const frames = [...turn(1, 1, 'kb_search'), ...runningTurn(2, 5), commit('committed')];
  expect(applyAll(frames).rows).toEqual([
    'user 第 1 轮',
    'tool',
    'user 第 2 轮',
    'tool',
    'commit 已保存到知识库',
  ]);
});

test('assigns the result to a turn that was running before the client connected', () => {
  const records = [...turn(1, 1), ...runningTurn(2, 5, 'kb_search')].map((frame) => frame['event']);
  // Turn 2 starts at 5, which is not above the cursor 7, so it does not count as just started and
  // keeps the commit.
  const { rows } = applyAll([snapshot(7, { records }), commit('noop')]);
  expect(rows).toEqual(['user 第 1 轮', 'tool', 'user 第 2 轮', 'tool', 'commit 这一轮没有改动']);
});

test('shows the result of an older turn again once the turn is loaded', () => {
  const frames = [...turn(1, 1), ...turn(2, 5)];
  const { journal, rows } = applyAll([...turn(1, 1), commit('committed'), ...turn(2, 5)]);
  const records = frames.map((frame) => frame['event']);
  // Cuts off the four entries of turn 1. The snapshot replaces the log but not the commits, so
  // that turn's result stays in the journal without a row.
  const short = applyAll([snapshot(8, { records: records.slice(4), hasMore: true })], journal);
  expect(short.rows).toEqual(['user 第 2 轮', 'tool']);
  // The response repeats turn 2 as well; entries from 5 on are loaded already and are skipped.
  expect(textsOf(prependHistory(short.journal, { records }))).toEqual(rows);
});

test('stops an unfinished tool with its turn', () => {
  // Turn 2 consists of its start and the user's message, so it is still running. The tool of turn
  // 1 has no result, but its turn has ended.
  const begun = [...turn(1, 1), ...turn(2, 5).slice(0, 2)];
  const rows = rowsOf(applyAll(begun).journal, null);
  expect(rows.map(({ kind }) => kind)).toEqual(['user', 'tool', 'user', 'thinking']);
  expect(rows[1]).toMatchObject({ status: 'stopped', thinking: false });
});

/**
 * Takes the last row: it is the tool itself if the aborted commit adds no row.
 */
const stopped = (name: string) => applyAll([...runningTurn(1, 1, name), commit('aborted')]).rows.at(-1);
test('reports a stopped turn as not saved only if it had changed something', () => {
  expect([stopped('kb_search'), stopped('kb_sandbox_write')]).toEqual(['tool', 'commit 这一轮没有保存']);
});

// Each case gives the reason and detail of the commit, then the row's text, detail and action.
// Only the second detail is expected in the row, without its surrounding spaces.
test.each([
  [{ reason: 'commit_timeout', detail: '超时' }, '保存失败，稍后重试', null, 'save'],
  [{ reason: 'edit_file_invalid', detail: ' 缺一节 ' }, '档案文件不合格', '缺一节', 'retry'],
  [{ reason: 'other', detail: '见 /src/a.md' }, '保存没有通过检查', null, 'fix'],
])('explains the failed save %o', (facts, text, detail, action) => {
  const { journal } = applyAll([...turn(1, 1), commit('failed', facts)]);
  expect(rowsOf(journal, null).at(-1)).toMatchObject({ text, detail, action });
});
