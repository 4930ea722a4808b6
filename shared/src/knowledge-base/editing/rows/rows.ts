import { messageTextOf } from '../journal/apply-frame';
import { streamTextOf } from '../journal/attempt-stream';
import { commitPlacement } from '../journal/commits';
import type { EditEvent, EditRecord, Fields } from '../journal/frames';
import type { EditCommit, EditDelta, EditJournal, EditQuestionState } from '../journal/journal';
import { isQuestionCall, parseQuestionArguments } from '../journal/questions';
import {
  callIdOf,
  countIn,
  dataOf,
  eventOf,
  failureIn,
  KNOWN_EVENTS,
  seqOf,
  surfaceVisible,
  textIn,
} from '../journal/read-event';
import { describeToolCall } from '../journal/tools';
import { recordOrUndefined } from '../../api/result';
import { commitRowOf } from './commit-row';
import { attemptErrorText, noticeOfTurnEnd } from './notices';
import type { AssistantRow, EditRow, QuestionRow, ToolRow } from './row';

const QUESTION_CLOSED_TEXT = {
  answered: '已回答',
  timeout: '超时没有回答，这条提问已关闭',
  cancelled: '这条提问已取消',
};

/** Converts the journal to the rows of the conversation. */
export function rowsOf(journal: EditJournal): EditRow[] {
  const { rows, turnAt } = readLog(journal);
  const { pendingUser } = journal;
  if (pendingUser?.text)
    rows.push({ kind: 'user', key: 'user-pending', text: pendingUser.text, time: pendingUser.time });
  for (const question of Object.values(journal.questions)) {
    const hasRow = rows.some((row) => row.kind === 'question' && row.callId === question.callId);
    if (question.pending && !hasRow)
      rows.push({ ...questionRow(journal, question, question.seq ?? journal.lastSeq), pending: true });
  }
  stopQuestions(rows, journal.records);
  for (const delta of streamedDeltas(journal)) insertStreamed(rows, delta, turnAt);
  const live = streamTextOf(journal.stream);
  if (journal.stream && live)
    rows.push(streamedRow(`stream-${journal.stream.attemptId}`, live, journal.stream));
  // While a question is open, the assistant waits for the user and is not thinking.
  const hasOpenQuestion = rows.some(
    (row) => isUnanswered(row) && turnAt(rowSeq(row)) === (journal.turn ?? 0),
  );
  if (journal.running && !live && !hasOpenQuestion) addThinking(rows);
  return withCommits(rows, journal, turnAt);
}

function questionRow(journal: EditJournal, question: EditQuestionState, seq: number): QuestionRow {
  const { callId, questions, resolved } = question;
  const closed = question.closed ?? null;
  return {
    kind: 'question',
    key: `question-${callId}`,
    seq,
    callId,
    questions,
    answers: journal.answers[callId] ?? question.answers,
    resolved: resolved || closed !== null,
    closed,
    closedText: closed && QUESTION_CLOSED_TEXT[closed],
    pending: false,
    stopped: false,
  };
}

/** Reads the rows from the log, and a function that returns the turn of a log position. */
function readLog(journal: EditJournal) {
  const rows: EditRow[] = [];
  const keys = new Set<string>();
  const starts: { seq: number; turn: number }[] = [];
  const tools = new Map<string, number>();
  /** Indexes of running steps. */
  let runningSteps: number[] = [];
  const compactions = new Set<string>();

  const assistantKey = (data: Fields, seq: number): string => {
    const [turn, step] = [countIn(data['turn']), countIn(data['step'])];
    const key = turn && step ? `assistant-${turn}-${step}` : `assistant-${seq}`;
    return keys.has(key) ? `${key}-${seq}` : key;
  };
  const addCall = (event: EditEvent, seq: number, time: ToolRow['time']) => {
    const data = dataOf(event);
    const callId = callIdOf(data) ?? `seq-${seq}`;
    if (isQuestionCall(event)) {
      const question = journal.questions[callId] ?? {
        callId,
        questions: parseQuestionArguments(data['arguments']),
        answers: null,
        resolved: false,
      };
      rows.push(questionRow(journal, question, seq));
      return;
    }
    const { title, icon, kind: toolKind } = describeToolCall(data, journal.presentations);
    const state = { status: 'running', failed: false, reason: null, thinking: false } as const;
    tools.set(callId, rows.length);
    runningSteps.push(rows.length);
    rows.push({ kind: 'tool', key: `tool-${callId}`, seq, time, callId, title, icon, toolKind, ...state });
  };
  const addResult = (event: EditEvent) => {
    const callId = callIdOf(dataOf(event));
    const index = tools.get(callId ?? '');
    const row = index === undefined ? undefined : rows[index];
    if (index === undefined || row?.kind !== 'tool') return;
    const error = failureIn(event);
    rows[index] = error
      ? { ...row, status: 'failed', failed: true, reason: textIn(error['reason']) ?? textIn(error['code']) }
      : { ...row, status: 'done' };
  };
  /** Marks steps without a result as failed at the end of their turn. */
  const endSteps = () => {
    for (const index of runningSteps) {
      const row = rows[index];
      if (row?.kind === 'tool' && row.status === 'running') rows[index] = { ...row, status: 'failed' };
    }
    runningSteps = [];
  };
  const addDivider = (data: Fields, seq: number) => {
    const id = textIn(data['compactionId']) ?? textIn(data['id']) ?? `seq-${seq}`;
    if (!compactions.has(id)) rows.push({ kind: 'divider', key: `divider-${id}`, seq, text: '对话已压缩' });
    compactions.add(id);
  };

  for (const record of journal.records) {
    const event = eventOf(record);
    if (!KNOWN_EVENTS.has(event.type)) continue;
    const data = dataOf(event);
    const seq = seqOf(record) || (countIn(record.seq) ?? 0);
    const time = event.time ?? record.time ?? null;
    const isVisible = surfaceVisible(event);
    const text = isVisible ? messageTextOf(event) : '';
    switch (event.type) {
      case 'turn/start':
        if (seq) starts.push({ seq, turn: countIn(data['turn']) ?? 0 });
        break;
      case 'user/message':
        if (text && recordOrUndefined(data['source'])?.['kind'] === 'user')
          rows.push({ kind: 'user', key: `user-${seq}`, seq, text, time });
        break;
      case 'assistant/message': {
        if (!text) break;
        const key = assistantKey(data, seq);
        keys.add(key);
        const [turn, step] = [countIn(data['turn']), countIn(data['step'])];
        rows.push({ kind: 'assistant', key, seq, turn, step, text, time, streaming: false });
        break;
      }
      case 'tool/call':
        if (isVisible) addCall(event, seq, time);
        break;
      case 'tool/result':
        if (isVisible) addResult(event);
        break;
      case 'turn/end': {
        endSteps();
        const notice = noticeOfTurnEnd(data);
        if (notice) rows.push({ kind: 'notice', key: `notice-${seq}`, seq, ...notice });
        break;
      }
      case 'assistant/attempt': {
        const error = attemptErrorText(data);
        const row = { kind: 'notice', key: `notice-attempt-${seq}`, seq, tone: 'danger' } as const;
        if (error) rows.push({ ...row, text: error, reason: 'error' });
        break;
      }
      case 'compaction/summary':
      case 'compaction/end':
        addDivider(data, seq);
    }
  }
  const turnAt = (seq: number): number =>
    seq ? (starts.findLast((start) => start.seq <= seq)?.turn ?? 0) : 0;
  return { rows, turnAt };
}
type TurnAt = (seq: number) => number;

const rowSeq = (row: EditRow): number => ('seq' in row ? (row.seq ?? 0) : 0);
const isUnanswered = (row: EditRow): boolean =>
  row.kind === 'question' && !row.resolved && !row.answers?.length;

/** Closes open questions after the last turn was stopped or has failed. */
function stopQuestions(rows: EditRow[], records: readonly EditRecord[]): void {
  const last = records.map(eventOf).findLast(({ type }) => type === 'turn/start' || type === 'turn/end');
  if (last?.type !== 'turn/end') return;
  const kind = recordOrUndefined(dataOf(last)['reason'])?.['kind'];
  if (kind !== 'aborted' && kind !== 'error') return;
  rows.forEach((row, index) => {
    if (row.kind === 'question' && isUnanswered(row)) rows[index] = { ...row, stopped: true };
  });
}

const streamedRow = (
  key: string,
  text: string,
  { turn, step }: Pick<EditDelta, 'turn' | 'step'>,
  time: AssistantRow['time'] = null,
): AssistantRow => ({ kind: 'assistant', key, seq: 0, turn, step, text, time, streaming: true });

const deltaOrderOf = ({ turn, step }: EditDelta) =>
  turn ? turn * 1000 + (step ?? 0) : Number.MAX_SAFE_INTEGER;

/** The streamed texts in the order of their turns. */
function streamedDeltas({ deltas, delta }: EditJournal): EditDelta[] {
  const all = Object.values(deltas);
  if (delta && !all.includes(delta)) all.push(delta);
  // `toSorted` is stable.
  return all.filter(({ text }) => text.trim()).toSorted((a, b) => deltaOrderOf(a) - deltaOrderOf(b));
}

function insertStreamed(rows: EditRow[], delta: EditDelta, turnAt: TurnAt): void {
  const { turn, step, text, time } = delta;
  const key = turn && step ? `assistant-${turn}-${step}` : 'stream-snapshot';
  const isComplete = rows.some(
    (row) =>
      row.key === key ||
      (row.kind === 'assistant' &&
        !row.streaming &&
        (!turn || !row.turn || row.turn === turn) &&
        row.text.startsWith(text)),
  );
  if (isComplete) return;
  const later = turn ? rows.findIndex((row) => rowSeq(row) > 0 && turnAt(rowSeq(row)) > turn) : -1;
  const pending = rows.findIndex((row) => row.key === 'user-pending');
  const indexes = [later, pending].filter((index) => index >= 0);
  rows.splice(indexes.length ? Math.min(...indexes) : rows.length, 0, streamedRow(key, text, delta, time));
}

/** Marks the latest step as thinking and adds the row that shows it without steps. */
function addThinking(rows: EditRow[]): void {
  if (rows.some((row) => row.kind === 'tool' && row.status === 'running')) return;
  const index = rows.findLastIndex(({ kind }) => kind === 'tool' || kind === 'user');
  const last = rows[index];
  if (last?.kind === 'tool') rows[index] = { ...last, thinking: true };
  rows.push({ kind: 'running', key: 'running', text: '正在思考…' });
}

/** Moves a commit before the current turn if that has edited nothing. */
function clampedCommitAnchor(journal: EditJournal, { status, anchorSeq }: EditCommit): number | null {
  if (status !== 'committed' || anchorSeq === null) return anchorSeq;
  const placement = commitPlacement(journal);
  const isLate = placement.anchorSeq !== null && anchorSeq > placement.anchorSeq;
  return isLate && placement.turn !== journal.turn ? placement.anchorSeq : anchorSeq;
}

/** Whether the assistant has edited anything since the previous commit. */
const turnEditedKnowledge = (rows: readonly EditRow[], after: number, { anchorSeq }: EditCommit): boolean =>
  rows.some(
    (row) =>
      row.kind === 'tool' && row.toolKind === 'edit' && row.seq > after && row.seq <= (anchorSeq ?? Infinity),
  );

const anchorSeqOf = ({ anchorSeq }: EditCommit) => anchorSeq ?? Number.MAX_SAFE_INTEGER;

/** Adds a row for each commit, after its turn's rows. */
function withCommits(rows: EditRow[], journal: EditJournal, turnAt: TurnAt): EditRow[] {
  const commits = journal.commits.length ? journal.commits : journal.commit ? [journal.commit] : [];
  // Commits of turns that are not loaded are omitted.
  const [oldest] = journal.records;
  const first = journal.hasMore && oldest ? seqOf(oldest) : 0;
  let handled = 0;
  for (const commit of commits
    .filter((entry) => anchorSeqOf(entry) >= first)
    .toSorted((a, b) => anchorSeqOf(a) - anchorSeqOf(b))) {
    const hasEdited = turnEditedKnowledge(rows, handled, commit);
    const anchor = clampedCommitAnchor(journal, commit);
    handled = Math.max(handled, anchor ?? 0);
    // A stopped turn without changes needs no row.
    if (commit.status === 'aborted' && !hasEdited) continue;
    const turnOfRow = (row: EditRow) => ('turn' in row && row.turn) || turnAt(rowSeq(row));
    const indexes = [
      anchor === null
        ? rows.length - 1
        : rows.findLastIndex((row) => rowSeq(row) > 0 && rowSeq(row) <= anchor),
      commit.turn > 0 ? rows.findLastIndex((row) => turnOfRow(row) === commit.turn) : -1,
      // Questions of later turns do not belong to this commit.
      rows.findLastIndex((row) => isUnanswered(row) && (!commit.turn || turnOfRow(row) <= commit.turn)),
    ];
    rows.splice(Math.max(...indexes) + 1, 0, commitRowOf(commit));
  }
  return rows;
}
