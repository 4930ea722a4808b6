import { expect, test } from 'vitest';
import { rowsOf } from '../rows/rows';
import { applyFrame } from './apply-frame';
import type { EditEvent, EditFrame } from './frames';
import { createJournal, type EditJournal } from './journal';
import { prependHistory } from './records';
import { keepLocalState } from './snapshot';

const event = (seq: number, type: string, data: object = {}): EditFrame => ({
  type: 'event',
  event: { type, seq, data: { ...data } } satisfies EditEvent,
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

function applyAll(frames: EditFrame[], from: EditJournal = createJournal({ role: 'wiki' })) {
  const effects: string[] = [];
  let journal = from;
  for (const frame of frames) {
    const applied = applyFrame(journal, frame);
    journal = applied.journal;
    effects.push(...applied.effects.map(({ type }) => type));
  }
  const rows = rowsOf(journal).map((row) => ('text' in row ? `${row.kind} ${row.text}` : row.kind));
  return { journal, effects, rows };
}

test('applies each entry once and in order, and requests a snapshot after a gap', () => {
  const { journal, effects, rows } = applyAll([
    snapshot(10),
    event(10, 'user/message', userText('旧')),
    event(11, 'user/message', userText('新')),
    event(13, 'user/message', userText('后')),
    event(14, 'user/message', userText('更后')),
  ]);
  expect([journal.lastSeq, effects, rows]).toEqual([11, ['reset', 'gap', 'gap'], ['user 新']]);
  const older = prependHistory(journal, {
    records: [{ event: { type: 'user/message', seq: 9, data: userText('更早') } }, journal.records[0]],
    hasMore: false,
  });
  expect(older.records).toHaveLength(2);
  expect(older.oldestSeq).toBe(9);
});

test('continues streamed text after a snapshot, without duplicates, and replaces it by the complete message', () => {
  const start = snapshot(1, { assistantStream: '改好', assistantStreamSeq: 4 });
  const writing = [start, delta(4, '旧'), delta(5, '了，'), delta(6, ''), delta(6, '请看')];
  expect(applyAll(writing).rows).toEqual(['assistant 改好了，请看']);
  const whole = event(2, 'assistant/message', {
    turn: 1,
    step: 1,
    content: [{ type: 'text', text: '改好了。' }],
  });
  expect(applyAll([...writing, whole]).rows).toEqual(['assistant 改好了。']);
});

const chunk = (one: object) => ({ type: 'assistant-stream', frame: { type: 'chunk', chunk: one } });
test('never shows reasoning', () => {
  const { rows } = applyAll([
    { type: 'assistant-stream', frame: { type: 'start', attemptId: 'a' } },
    chunk({ type: 'reasoning-delta', index: 0, text: '想' }),
    chunk({ type: 'text-delta', index: 0, text: '想' }),
    chunk({ type: 'text-delta', index: 1, text: '说' }),
  ]);
  expect(rows).toEqual(['assistant 说']);
});

test('replaces a pending message by its copy in the log, not by an older message with the same text', () => {
  const old = { type: 'user/message', seq: 3, data: userText('再试一次') };
  const { journal } = applyAll([snapshot(3, { records: [old] })]);
  const waiting = { ...journal, pendingUser: { text: '再试一次', time: 0, after: 3 } };
  const again = keepLocalState(waiting, applyAll([snapshot(3, { records: [old] })], waiting).journal);
  expect(rowsOf(again)).toHaveLength(2);
  expect(applyAll([event(4, 'user/message', userText('再试一次'))], again).journal.pendingUser).toBeNull();
});

const turn = (number: number, seq: number, name = 'kb_sandbox_write') => [
  event(seq, 'turn/start', { turn: number }),
  event(seq + 1, 'user/message', userText(`第 ${number} 轮`)),
  event(seq + 2, 'tool/call', { callId: `call-${number}`, name }),
  event(seq + 3, 'turn/end', { turn: number }),
];
const commit = (status: string, more: object = {}) => ({ type: 'edit.commit', status, at: status, ...more });

test.each([
  [
    'arriving during the next turn',
    [...turn(1, 1), ...turn(2, 5, 'kb_search').slice(0, 3), commit('committed')],
  ],
  ['arriving in time', [...turn(1, 1), commit('committed'), ...turn(2, 5, 'kb_search').slice(0, 3)]],
])('shows the result of saving at the end of its turn: %s', (_, frames) => {
  const expected = ['user 第 1 轮', 'tool', 'commit 已保存到知识库', 'user 第 2 轮', 'tool'];
  expect(applyAll(frames).rows).toEqual(expected);
  const question = event(8, 'tool/call', { callId: 'ask', name: 'ask_user_question' });
  expect(applyAll([...frames, question]).rows).toEqual([...expected, 'question']);
  // The second turn changes nothing, so the first keeps its result.
  const numbered = createJournal({ role: 'wiki', sessionId: '7' });
  const unchanged = applyAll([...frames, commit('noop', { sessionId: 7 })], numbered);
  expect(unchanged.rows).toEqual([...expected, 'commit 这一轮没有改动']);
  expect(applyAll([...frames, commit('noop', { role: 'company_profile' })]).rows).toEqual(expected);
});

test('assigns the result to the next turn if that has changed something', () => {
  const frames = [...turn(1, 1, 'kb_search'), ...turn(2, 5).slice(0, 3), commit('committed')];
  expect(applyAll(frames).rows).toEqual([
    'user 第 1 轮',
    'tool',
    'user 第 2 轮',
    'tool',
    'commit 已保存到知识库',
  ]);
});

test('shows the result of an older turn again once the turn is loaded', () => {
  const { journal } = applyAll([...turn(1, 1), commit('committed'), ...turn(2, 5)]);
  const [, , , , ...records] = journal.records;
  const short = keepLocalState(journal, applyAll([snapshot(8, { records, hasMore: true })], journal).journal);
  expect(rowsOf(short).map(({ kind }) => kind)).toEqual(['user', 'tool']);
  expect(rowsOf(prependHistory(short, { records: journal.records }))).toEqual(rowsOf(journal));
});

test('ends an unfinished step with its turn', () => {
  const begun = [...turn(1, 1), ...turn(2, 5).slice(0, 2)];
  const rows = rowsOf(applyAll(begun).journal);
  expect(rows.map(({ kind }) => kind)).toEqual(['user', 'tool', 'user', 'running']);
  expect(rows[1]).toMatchObject({ status: 'failed', thinking: false });
});

const stopped = (name: string) => applyAll([...turn(1, 1, name).slice(0, 3), commit('aborted')]).rows.at(-1);
test('reports a stopped turn as not saved only if it had changed something', () => {
  expect([stopped('kb_search'), stopped('kb_sandbox_write')]).toEqual(['tool', 'commit 这一轮没有保存']);
});

test.each([
  [{ reason: 'commit_timeout', detail: '超时' }, '保存失败，稍后重试', null, 'save'],
  [{ reason: 'edit_file_invalid', detail: ' 缺一节 ' }, '档案文件不合格', '缺一节', 'retry'],
  [{ reason: 'other', detail: '见 /src/a.md' }, '保存没有通过检查', null, 'fix'],
])('explains the failed save %o', (facts, text, detail, action) => {
  const { journal } = applyAll([...turn(1, 1), commit('failed', facts)]);
  expect(rowsOf(journal).at(-1)).toMatchObject({ text, detail, action });
});
