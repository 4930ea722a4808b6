/*
 * Compares two texts block by block and returns the operations that turn the first into the
 * second, in the order of the text. Both are split into blocks, the equal ones at either end are
 * set aside, and only the middle goes through the table of common lengths. Beyond the size limit
 * the middle is reported as fully removed and added, which bounds memory at the price of a coarser
 * result.
 */
import { splitDocBlocks, type DocBlock } from './blocks';

export interface DiffOp {
  type: 'context' | 'remove' | 'add';
  block: DocBlock;
}

/** Size limit of the comparison table: 16 MB. */
export const MAX_DIFF_CELLS = 4_000_000;

const ops = (type: DiffOp['type'], blocks: readonly DocBlock[]): DiffOp[] =>
  blocks.map((block) => ({ type, block }));
/**
 * The section is left out, so a paragraph that is unchanged under a renamed heading still counts
 * as equal.
 */
const isSame = (a: DocBlock | undefined, b: DocBlock | undefined): boolean => a?.markdown === b?.markdown;

/** Compares two lists by their longest common subsequence. */
export function lcsDiff(before: readonly DocBlock[], after: readonly DocBlock[]): DiffOp[] {
  // One extra column and row stand for the empty rest of a list; they stay 0 and end the
  // recurrence.
  const width = after.length + 1;
  if ((before.length + 1) * width > MAX_DIFF_CELLS) return [...ops('remove', before), ...ops('add', after)];

  /** Length of the longest common subsequence of `before.slice(i)` and `after.slice(j)`. */
  const common = new Uint32Array((before.length + 1) * width);
  const commonLength = (i: number, j: number): number => common[i * width + j] ?? 0;
  // Runs backwards because each cell needs the ones below and to the right of it.
  for (let i = before.length - 1; i >= 0; i -= 1)
    for (let j = after.length - 1; j >= 0; j -= 1)
      common[i * width + j] = isSame(before[i], after[j])
        ? commonLength(i + 1, j + 1) + 1
        : Math.max(commonLength(i + 1, j), commonLength(i, j + 1));

  const diff: DiffOp[] = [];
  let [i, j] = [0, 0];
  for (;;) {
    const [oldBlock, newBlock] = [before[i], after[j]];
    if (!oldBlock || !newBlock) break;
    if (isSame(oldBlock, newBlock)) {
      diff.push({ type: 'context', block: oldBlock });
      i += 1;
      j += 1;
    } else if (commonLength(i + 1, j) >= commonLength(i, j + 1)) {
      // Ties remove first. For P against Q both lengths are 0, so the result is remove P, add Q:
      // adjacent operations that are later grouped into one replacement.
      diff.push({ type: 'remove', block: oldBlock });
      i += 1;
    } else {
      diff.push({ type: 'add', block: newBlock });
      j += 1;
    }
  }
  // The loop ends when one list is used up, so at most one of these two rests has blocks.
  return [...diff, ...ops('remove', before.slice(i)), ...ops('add', after.slice(j))];
}

/** Compares two texts by blocks. Equal blocks at both ends are skipped first, so that the table stays small. */
export function buildRawDiff(oldText: string, newText: string): DiffOp[] {
  const [before, after] = [splitDocBlocks(oldText), splitDocBlocks(newText)];
  const shorter = Math.min(before.length, after.length);
  let head = 0;
  while (head < shorter && isSame(before[head], after[head])) head += 1;
  let tail = 0;
  // Subtracting head keeps the two ends from overlapping. For [A] against [A, A], head is 1 and
  // tail must stay 0, leaving one added A.
  while (tail < shorter - head && isSame(before.at(-1 - tail), after.at(-1 - tail))) tail += 1;
  // The tail is cut by length, since slice(-tail) would return the whole list for a tail of 0.
  return [
    ...ops('context', before.slice(0, head)),
    ...lcsDiff(before.slice(head, before.length - tail), after.slice(head, after.length - tail)),
    ...ops('context', before.slice(before.length - tail)),
  ];
}
