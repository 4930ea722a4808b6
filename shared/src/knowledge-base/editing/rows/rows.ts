import { recordOrUndefined } from '../../api/result';
import { streamTextOf } from '../journal/attempt-stream';
import type { EditRecord } from '../journal/frames';
import type { EditJournal } from '../journal/journal';
import { dataOf, eventOf } from '../journal/read-event';
import { logRowsOf, questionRow, turnsOf, type TurnAt } from './log-rows';
import { addCommitRows } from './place-commits';
import { isUnanswered, rowSeq, type EditRow } from './row';
import { addStreamedRows } from './streamed-rows';

/** Converts the journal to the rows of the conversation: first the log, then what it does not contain yet. */
export function rowsOf(journal: EditJournal): EditRow[] {
  const rows = logRowsOf(journal);
  const turnAt = turnsOf(journal.records);
  addPendingMessage(rows, journal);
  addPendingQuestions(rows, journal);
  stopQuestions(rows, journal.records);
  addStreamedRows(rows, journal, turnAt);
  if (isThinking(rows, journal, turnAt)) addThinking(rows);
  addCommitRows(rows, journal, turnAt);
  return rows;
}

function addPendingMessage(rows: EditRow[], { pendingUser }: EditJournal): void {
  if (!pendingUser?.text) return;
  const { text, time } = pendingUser;
  rows.push({ kind: 'user', key: 'user-pending', text, time });
}

function addPendingQuestions(rows: EditRow[], journal: EditJournal): void {
  for (const question of Object.values(journal.questions)) {
    const hasRow = rows.some((row) => row.kind === 'question' && row.callId === question.callId);
    if (question.pending && !hasRow)
      rows.push({ ...questionRow(journal, question, question.seq ?? journal.lastSeq), pending: true });
  }
}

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

/** Whether the assistant is working without writing or waiting for an answer. */
function isThinking(
  rows: readonly EditRow[],
  { running, stream, turn }: EditJournal,
  turnAt: TurnAt,
): boolean {
  if (!running || streamTextOf(stream)) return false;
  return !rows.some((row) => isUnanswered(row) && turnAt(rowSeq(row)) === (turn ?? 0));
}

/** Marks the latest step as thinking and adds the row that shows it without steps. */
function addThinking(rows: EditRow[]): void {
  if (rows.some((row) => row.kind === 'tool' && row.status === 'running')) return;
  const index = rows.findLastIndex(({ kind }) => kind === 'tool' || kind === 'user');
  const last = rows[index];
  if (last?.kind === 'tool') rows[index] = { ...last, thinking: true };
  rows.push({ kind: 'running', key: 'running', text: '正在思考…' });
}
