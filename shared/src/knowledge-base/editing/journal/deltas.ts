/*
 * Holds the assistant's text while it is being written, joined into one item per turn and step. A
 * snapshot sets the text and the number of its last piece; later pieces extend the text and raise
 * that number, which keeps pieces the snapshot already covers from being added twice.
 */
import { numberOrZero, trimmedText } from '@/platform/read-value';
import { numberIn, type EditFrame } from './frames';
import { canBeSameStep, type EditJournal } from './journal';
import type { EditEvent } from './log-entry';

/** Reads what the assistant is writing from a snapshot, unless its log already contains the complete message. */
export function deltasInSnapshot(
  frame: EditFrame,
  entries: readonly EditEvent[],
): Pick<EditJournal, 'deltas' | 'deltaSeq'> {
  const text = trimmedText(frame['assistantStream']);
  const lastMessage = entries.findLast((entry) => entry.type === 'assistant/message' && entry.text);
  const turn = numberIn(frame['assistantStreamTurn']);
  const step = numberIn(frame['assistantStreamStep']);
  return {
    deltas: text && text !== lastMessage?.text ? [{ text, time: null, turn, step }] : [],
    deltaSeq: numberOrZero(frame['assistantStreamSeq']),
  };
}

/** Appends the next piece of text to its step. */
export function applyDeltaFrame(journal: EditJournal, frame: EditFrame): EditJournal {
  const { deltas, deltaSeq } = journal;
  const seq = numberOrZero(frame['seq']);
  const piece = typeof frame['text'] === 'string' ? frame['text'] : '';
  // An empty piece leaves `deltaSeq` as it is, so its number is not used up: after piece 5, an
  // empty 6 is dropped and a 6 with text is still appended.
  if (seq <= deltaSeq || !piece) return journal;
  const id = { turn: numberIn(frame['turn']), step: numberIn(frame['step']) };
  const written = deltas.find((delta) => canBeSameStep(delta, id));
  const delta = {
    text: (written?.text ?? '') + piece,
    time: written?.time ?? numberIn(frame['at']),
    turn: id.turn ?? written?.turn ?? null,
    step: id.step ?? written?.step ?? null,
  };
  // Comparing by identity removes just the item that was extended; its longer successor goes to
  // the end.
  return { ...journal, deltas: [...deltas.filter((other) => other !== written), delta], deltaSeq: seq };
}
