import { recordOrUndefined } from '../../api/result';
import { canBeSameStep, type EditJournal, type EditDelta } from '../journal/journal';
import { lastTurnEntry } from '../journal/log-entry';
import { streamTextOf } from '../journal/streamed-text';
import type { SendTicket } from '../request/send-ticket';
import { commitRowOf } from './commit-row';
import { answerKey, logRowsOf, questionRow } from './log-rows';
import type { EditRow } from './row';
import { findShown } from './sent-requests';

/**
 * Converts the journal to the rows of the conversation: first the log, then what it does not contain.
 * @param pending the last sent request, unless it is known to be in the log
 */
export function rowsOf(journal: EditJournal, pending: SendTicket | null): EditRow[] {
  const rows = logRowsOf(journal);
  if (pending && !findShown({ journal, rows }, pending)) {
    const { text, time } = pending;
    const nextTurn = journal.turn + 1;
    rows.push({ kind: 'user', key: 'user-pending', turn: nextTurn, seq: null, text, time });
  }
  addLiveQuestions(rows, journal);
  stopQuestions(rows, journal);
  for (const streamed of streamedTextsOf(journal)) addStreamedText(rows, journal, streamed);
  addCommits(rows, journal);
  addThinking(rows, journal);
  return rows;
}

/** Adds the questions that have arrived before their log entries. */
function addLiveQuestions(rows: EditRow[], { questions, entries: [oldest], turn }: EditJournal): void {
  for (const call of Object.values(questions)) {
    const row = questionRow(call, turn);
    const isBeforeLoadedLog = oldest !== undefined && call.seq < oldest.seq;
    if (!isBeforeLoadedLog && !rows.some(({ key }) => key === row.key)) rows.push(row);
  }
}

/** Closes open questions after the last turn was stopped or has failed. */
function stopQuestions(rows: readonly EditRow[], { entries }: EditJournal): void {
  const reason = recordOrUndefined(lastTurnEntry(entries)?.data['reason'])?.['kind'];
  if (reason !== 'aborted' && reason !== 'error') return;
  for (const row of rows) if (row.kind === 'question' && row.state === 'open') row.state = 'stopped';
}

const streamedTextsOf = ({ deltas, attempt }: EditJournal): EditDelta[] =>
  [...deltas, ...(attempt ? [{ ...attempt, text: streamTextOf(attempt), time: null }] : [])].filter(
    ({ text }) => text.trim(),
  );

/** Adds what the assistant is writing at the end of its turn, unless the log already contains the complete answer. */
function addStreamedText(rows: EditRow[], journal: EditJournal, streamed: EditDelta): void {
  const { step, text, time } = streamed;
  const key = answerKey(streamed.turn, step) ?? 'assistant-streamed';
  const isShown = rows.some(
    (row) =>
      row.kind === 'assistant' &&
      (row.key === key || (canBeSameStep(row, streamed) && row.text.startsWith(text))),
  );
  if (isShown) return;
  const turn = streamed.turn ?? journal.turn;
  const next = rows.findIndex((row) => row.turn > turn);
  const row: EditRow = { kind: 'assistant', key, turn, step, text, time, streaming: true };
  rows.splice(next < 0 ? rows.length : next, 0, row);
}

/** Adds each commit at the end of its turn. */
function addCommits(rows: EditRow[], { commits, hasMore }: EditJournal): void {
  for (const [key, commit] of Object.entries(commits)) {
    const turn = Number(key);
    const last = rows.findLastIndex((row) => row.turn <= turn);
    const isTurnLoaded = last >= 0 || !hasMore;
    const hasEdited = rows.some((row) => row.kind === 'tool' && row.isEdit && row.turn === turn);
    // A stopped turn without changes needs no row.
    if (isTurnLoaded && (hasEdited || commit.status !== 'aborted'))
      rows.splice(last + 1, 0, commitRowOf(commit, turn));
  }
}

/** Shows that the assistant is thinking: at its last tool, or in a row of its own before the first one. */
function addThinking(rows: EditRow[], { running, turn, attempt }: EditJournal): void {
  const isOccupied = rows.some(
    (row) =>
      row.turn === turn &&
      ((row.kind === 'tool' && row.status === 'running') ||
        (row.kind === 'question' && row.state === 'open')),
  );
  if (!running || isOccupied || streamTextOf(attempt)) return;
  const last = rows.findLast(({ kind }) => kind === 'tool' || kind === 'user');
  if (last?.kind === 'tool') last.thinking = true;
  else rows.push({ kind: 'thinking', key: 'thinking', turn });
}

const isEqual = (a: object, b: object): boolean => {
  const [one, other] = [Object.entries(a), b as Record<string, unknown>];
  return one.length === Object.keys(b).length && one.every(([name, value]) => Object.is(value, other[name]));
};

/** Reuses the objects of unchanged rows, so that they do not rerender. */
export function reuseRows(before: readonly EditRow[], current: readonly EditRow[]): readonly EditRow[] {
  const previousRows = new Map(before.map((row) => [row.key, row]));
  const rows = current.map((row) => {
    const previous = previousRows.get(row.key);
    return previous && isEqual(previous, row) ? previous : row;
  });
  return rows.length === before.length && rows.every((row, index) => row === before[index]) ? before : rows;
}
