import { recordOrUndefined } from '../../api/result';
import type { Fields } from './frames';
import type { EditAttemptStream, EditStreamBlock } from './journal';
import { countIn, numberIn, textIn } from './read-event';

/**
 * Assembles the streamed output of an attempt, which is one call of the assistant's model: a failed one may be repeated.
 * The output consists of numbered blocks. Reasoning is not shown.
 */

type Blocks = EditAttemptStream['blocks'];

const newBlock = (blockType: string): EditStreamBlock => ({
  blockType,
  text: '',
  hidden: blockType === 'reasoning',
});
const HIDDEN_BLOCK = newBlock('reasoning');

export const streamTextOf = (stream: EditAttemptStream | null): string =>
  // Integer keys are iterated in ascending order.
  Object.values(stream?.blocks ?? {})
    .filter(({ hidden }) => !hidden)
    .map(({ text }) => text)
    .join('');

/** Appends text to a block. Text of hidden blocks is dropped. */
function appendText(blocks: Blocks, index: number, text: string, blockType = 'text'): Blocks {
  const block = blocks[index] ?? newBlock(blockType);
  return { ...blocks, [index]: block.hidden ? block : { ...block, text: block.text + text } };
}

/** Applies one piece of streamed output. */
function foldStreamChunk(blocks: Blocks, chunk: Fields): Blocks {
  const index = numberIn(chunk['index']);
  const current = blocks[index];
  switch (chunk['type']) {
    case 'block-start': {
      const blockType = textIn(chunk['blockType']) ?? current?.blockType ?? 'text';
      const hidden = current?.hidden || blockType === 'reasoning';
      return { ...blocks, [index]: { blockType, text: current?.text ?? '', hidden } };
    }
    case 'text-delta':
      return appendText(blocks, index, textIn(chunk['text']) ?? '');
    case 'reasoning':
    case 'reasoning-delta':
      return { ...blocks, [index]: HIDDEN_BLOCK };
    default:
      return blocks;
  }
}

/** Applies one item in the compact form that snapshots use. */
function withItem(blocks: Blocks, item: Fields, position: unknown = 0): Blocks {
  const index = numberIn(item['index'] ?? position);
  switch (item['type']) {
    case 'chunk':
      return foldStreamChunk(blocks, recordOrUndefined(item['chunk']) ?? {});
    case 'text-chunks':
      return appendText(blocks, index, Array.isArray(item['texts']) ? item['texts'].join('') : '');
    case 'reasoning-chunks':
      return { ...blocks, [index]: HIDDEN_BLOCK };
    case 'tool-call-chunks':
      return blocks;
    default: {
      const blockType = textIn(item['blockType']);
      if (!blockType && typeof item['text'] !== 'string') return blocks;
      if (item['hidden'] === true) return { ...blocks, [index]: HIDDEN_BLOCK };
      return appendText(blocks, index, textIn(item['text']) ?? '', blockType ?? 'text');
    }
  }
}

/** Reads the output, which is a list of pieces or a record of blocks by index. */
function readBlocks(output: unknown): Blocks {
  let blocks: Blocks = {};
  if (Array.isArray(output))
    for (const item of output) blocks = withItem(blocks, recordOrUndefined(item) ?? {});
  else
    for (const [index, item] of Object.entries(recordOrUndefined(output) ?? {}))
      blocks = withItem(blocks, recordOrUndefined(item) ?? {}, index);
  return blocks;
}

/** Reads the running attempt from a snapshot; null if there is none, or only its text. */
export function streamFromSnapshot(value: unknown): EditAttemptStream | null {
  const stream = recordOrUndefined(value);
  const active = recordOrUndefined(stream?.['activeAttempt']);
  const attemptId = textIn(stream?.['attemptId']) ?? textIn(active?.['attemptId']);
  if (!stream || !attemptId) return null;
  const either = (name: string) => countIn(active?.[name]) ?? countIn(stream[name]);
  return {
    attemptId,
    revision: numberIn(stream['revision']),
    turn: either('turn'),
    step: either('step'),
    startedAfterSeq: either('startedAfterSeq'),
    blocks: readBlocks(active?.['stream'] ?? stream['blocks'] ?? stream['chunks']),
    ended: false,
  };
}

/** Applies a live message about the attempt. One with an older `revision` than the stream is ignored. */
export function applyStreamFrame(stream: EditAttemptStream | null, frame: Fields): EditAttemptStream | null {
  const revision = numberIn(frame['revision'] ?? stream?.revision);
  if (frame['type'] === 'start') {
    const attemptId = textIn(frame['attemptId']) ?? 'attempt';
    const started = numberIn(frame['revision']);
    if (stream?.attemptId === attemptId && stream.revision > started) return stream;
    const [turn, step] = [countIn(frame['turn']), countIn(frame['step'])];
    return { attemptId, revision: started, turn, step, blocks: {}, ended: false };
  }
  if (!stream) return null;
  if (frame['type'] === 'end') return { ...stream, ended: true };
  if (frame['type'] !== 'chunk' || revision < stream.revision) return stream;
  return {
    ...stream,
    revision,
    blocks: foldStreamChunk(stream.blocks, recordOrUndefined(frame['chunk']) ?? {}),
  };
}
