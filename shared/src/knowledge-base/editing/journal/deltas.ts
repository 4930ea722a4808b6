import { trimmedText } from '@/platform/read-value';
import type { EditFrame, EditRecord, Fields } from './frames';
import type { EditDelta, EditJournal } from './journal';
import { countIn, eventOf, messageTextOf, numberIn, surfaceVisible } from './read-event';

/**
 * Text that the assistant is writing, sent as pieces to append (deltas). The service sends either these or the blocks of
 * an attempt (`attempt-stream.ts`).
 */

/** "3-2" for turn 3, step 2. A snapshot's partial text may have neither. */
const deltaKeyOf = (turn: number | null, step: number | null): string =>
  turn && step ? `${turn}-${step}` : 'snapshot';

const lastAssistantTextOf = (records: readonly EditRecord[]): string =>
  records
    .map(eventOf)
    .filter((event) => event.type === 'assistant/message' && surfaceVisible(event))
    .map(messageTextOf)
    .findLast(Boolean) ?? '';

/** Reads the partial text of a snapshot, unless its log already contains the complete message. */
export function deltasFromSnapshot(
  frame: EditFrame,
  records: readonly EditRecord[],
): Pick<EditJournal, 'deltas' | 'deltaSeq'> {
  const deltaSeq = Math.max(0, numberIn(frame['assistantStreamSeq']));
  const text = trimmedText(frame.assistantStream);
  if (!text || text === lastAssistantTextOf(records)) return { deltas: {}, deltaSeq };
  const [turn, step] = [countIn(frame['assistantStreamTurn']), countIn(frame['assistantStreamStep'])];
  return { deltas: { [deltaKeyOf(turn, step)]: { text, time: null, seq: deltaSeq, turn, step } }, deltaSeq };
}

/** Appends a piece of text. */
export function applyDeltaFrame(journal: EditJournal, frame: Fields): EditJournal {
  const seq = numberIn(frame['seq']);
  const text = typeof frame['text'] === 'string' ? frame['text'] : '';
  if (seq <= journal.deltaSeq || !text) return journal;
  const [turn, step] = [countIn(frame['turn']), countIn(frame['step'])];
  const key = deltaKeyOf(turn, step);
  // The next piece continues the snapshot's partial text.
  const { snapshot, ...others } = journal.deltas;
  const isContinued = !journal.deltas[key] && snapshot !== undefined && key !== 'snapshot';
  const before = isContinued ? snapshot : journal.deltas[key];
  const delta: EditDelta = {
    text: (before?.text ?? '') + text,
    time: before?.time ?? countIn(frame['at']),
    seq,
    turn: turn ?? before?.turn ?? null,
    step: step ?? before?.step ?? null,
  };
  const deltas = { ...(isContinued ? others : journal.deltas), [key]: delta };
  return { ...journal, deltas, deltaSeq: seq };
}

/** Removes the text of a step whose complete message has arrived; of all steps if the message names none. */
export function withoutDelta(
  deltas: EditJournal['deltas'],
  turn: number | null,
  step: number | null,
): EditJournal['deltas'] {
  if (turn === null || step === null) return {};
  const { [deltaKeyOf(turn, step)]: _complete, ...others } = deltas;
  return others;
}
