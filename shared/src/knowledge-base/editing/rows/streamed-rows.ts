import { streamTextOf } from '../journal/attempt-stream';
import type { EditDelta, EditJournal } from '../journal/journal';
import type { TurnAt } from './log-rows';
import { rowSeq, type AssistantRow, type EditRow } from './row';

/** Rows for text that is still being streamed and not yet in the log. */

const streamedRow = (
  key: string,
  text: string,
  { turn, step }: Pick<EditDelta, 'turn' | 'step'>,
  time: AssistantRow['time'] = null,
): AssistantRow => ({ kind: 'assistant', key, seq: 0, turn, step, text, time, streaming: true });

const deltaOrderOf = ({ turn, step }: EditDelta) =>
  turn ? turn * 1000 + (step ?? 0) : Number.MAX_SAFE_INTEGER;

/** The streamed texts in the order of their turns. */
const streamedDeltas = ({ deltas }: EditJournal): EditDelta[] =>
  Object.values(deltas)
    .filter(({ text }) => text.trim())
    // Stable.
    .toSorted((a, b) => deltaOrderOf(a) - deltaOrderOf(b));

/** Inserts a streamed text before the rows of later turns and the pending message. */
function insertDelta(rows: EditRow[], delta: EditDelta, turnAt: TurnAt): void {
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

/** Adds the texts that the assistant is writing: deltas whose complete message is missing, and the running attempt. */
export function addStreamedRows(rows: EditRow[], journal: EditJournal, turnAt: TurnAt): void {
  for (const delta of streamedDeltas(journal)) insertDelta(rows, delta, turnAt);
  const { stream } = journal;
  const text = streamTextOf(stream);
  if (stream && text) rows.push(streamedRow(`stream-${stream.attemptId}`, text, stream));
}
