import { numberOrZero, textOrEmpty, trimmedText } from '@/platform/read-value';
import { recordOrUndefined } from '../../api/result';
import { numberIn, textIn, type EditFrame, type Fields } from './frames';
import { canBeSameStep, type EditAttemptStream, type EditJournal } from './journal';
import type { EditEvent } from './log-entry';

/** Assembles what the assistant is writing. The service sends it either as an attempt or as pieces of text (deltas). */

type Blocks = EditAttemptStream['blocks'];

export const streamTextOf = (attempt: EditAttemptStream | null): string =>
  // Integer keys are iterated in ascending order.
  Object.values(attempt?.blocks ?? {}).join('');

/** Adds text to a block, unless that contains reasoning, which is not shown. */
const withText = (blocks: Blocks, index: number, text: string): Blocks =>
  blocks[index] === null ? blocks : { ...blocks, [index]: (blocks[index] ?? '') + text };
const withReasoning = (blocks: Blocks, index: number): Blocks => ({ ...blocks, [index]: null });

function foldStreamChunk(blocks: Blocks, chunk: Fields): Blocks {
  const index = numberOrZero(chunk['index']);
  switch (chunk['type']) {
    case 'text-delta':
      return withText(blocks, index, textOrEmpty(chunk['text']));
    case 'reasoning':
    case 'reasoning-delta':
      return withReasoning(blocks, index);
    case 'block-start':
      return chunk['blockType'] === 'reasoning' ? withReasoning(blocks, index) : blocks;
    default:
      return blocks;
  }
}

/** Applies an item of a snapshot: a chunk, several joined chunks, or a whole block. */
function withItem(blocks: Blocks, item: Fields, position?: string): Blocks {
  const index = numberOrZero(item['index'] ?? position);
  switch (item['type']) {
    case 'chunk':
      return foldStreamChunk(blocks, recordOrUndefined(item['chunk']) ?? {});
    case 'text-chunks':
      return withText(blocks, index, Array.isArray(item['texts']) ? item['texts'].join('') : '');
    case 'reasoning-chunks':
      return withReasoning(blocks, index);
    case 'tool-call-chunks':
      return blocks;
    default:
      return item['hidden'] === true || item['blockType'] === 'reasoning'
        ? withReasoning(blocks, index)
        : withText(blocks, index, textOrEmpty(item['text']));
  }
}

/** Reads the running attempt from a snapshot; null if there is none, or only its text, which `deltasInSnapshot` reads. */
export function streamFromSnapshot(assistantStream: unknown): EditAttemptStream | null {
  const outer = recordOrUndefined(assistantStream);
  const active = recordOrUndefined(outer?.['activeAttempt']);
  const id = textIn(outer?.['attemptId']) ?? textIn(active?.['attemptId']);
  if (!outer || !id) return null;
  // A list of items, which name their block, or a record of blocks by index.
  const output = active?.['stream'] ?? outer['blocks'] ?? outer['chunks'];
  const items = Array.isArray(output)
    ? output.map((item: unknown) => [undefined, item] as const)
    : Object.entries(recordOrUndefined(output) ?? {});
  let blocks: Blocks = {};
  for (const [index, item] of items) blocks = withItem(blocks, recordOrUndefined(item) ?? {}, index);
  return {
    id,
    revision: numberOrZero(outer['revision']),
    turn: numberIn(active?.['turn']) ?? numberIn(outer['turn']),
    step: numberIn(active?.['step']) ?? numberIn(outer['step']),
    blocks,
  };
}

/** Applies a live piece of the output, or the start of a new attempt. Outdated ones are ignored. */
export function applyStreamFrame(attempt: EditAttemptStream | null, frame: Fields): EditAttemptStream | null {
  const revision = numberOrZero(frame['revision'] ?? attempt?.revision);
  if (frame['type'] === 'start') {
    const id = textIn(frame['attemptId']) ?? 'attempt';
    if (attempt?.id === id && revision < attempt.revision) return attempt;
    return { id, revision, turn: numberIn(frame['turn']), step: numberIn(frame['step']), blocks: {} };
  }
  if (!attempt || frame['type'] !== 'chunk' || revision < attempt.revision) return attempt;
  return {
    ...attempt,
    revision,
    blocks: foldStreamChunk(attempt.blocks, recordOrUndefined(frame['chunk']) ?? {}),
  };
}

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
  if (seq <= deltaSeq || !piece) return journal;
  const id = { turn: numberIn(frame['turn']), step: numberIn(frame['step']) };
  const written = deltas.find((delta) => canBeSameStep(delta, id));
  const delta = {
    text: (written?.text ?? '') + piece,
    time: written?.time ?? numberIn(frame['at']),
    turn: id.turn ?? written?.turn ?? null,
    step: id.step ?? written?.step ?? null,
  };
  return { ...journal, deltas: [...deltas.filter((other) => other !== written), delta], deltaSeq: seq };
}
