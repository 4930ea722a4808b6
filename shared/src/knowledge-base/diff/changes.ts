/*
 * Turns the block operations of the comparison into a short list of changes to show. Unchanged
 * blocks separate the operations into runs; the removed and the added side of a run are each
 * joined to one text, and which sides have text decides between replace, add and remove. Long
 * texts and long lists are cut, and one flag reports either cut.
 */
import { normalizeMarkdown, type DocBlock } from './blocks';
import { buildRawDiff, type DiffOp } from './compare';

/** Lists the differences between two texts for display. */

export type DiffChangeBlock = { section: string | null } & (
  | { kind: 'replace'; beforeMarkdown: string; afterMarkdown: string }
  | { kind: 'add' | 'remove'; markdown: string }
);
interface FileVersionDiff {
  /** In the order of the text. */
  blocks: DiffChangeBlock[];
  /** The list or a block was cut to its limit. */
  truncated: boolean;
}

const MAX_BLOCKS = 20;
const MAX_BLOCK_LINES = 120;

const joinBlocks = (blocks: readonly DocBlock[]): string =>
  normalizeMarkdown(blocks.map(({ markdown }) => markdown).join('\n\n'));

/**
 * The line count is taken from the normalized text, but a text within the limit is returned as it
 * came. 120 lines pass, 121 are cut to 120.
 */
function limitMarkdown(text: string): { markdown: string; truncated: boolean } {
  const lines = normalizeMarkdown(text).split('\n');
  return lines.length > MAX_BLOCK_LINES
    ? { markdown: lines.slice(0, MAX_BLOCK_LINES).join('\n'), truncated: true }
    : { markdown: text, truncated: false };
}

/** Groups adjacent removals and additions into one change. */
function changedRuns(ops: readonly DiffOp[]): { removed: DocBlock[]; added: DocBlock[] }[] {
  // Starting with an empty run means that the last one exists when the first operation is a
  // change. Unchanged blocks in a row leave empty runs behind, which buildBlocks skips.
  const runs = [{ removed: [] as DocBlock[], added: [] as DocBlock[] }];
  for (const { type, block } of ops) {
    if (type === 'context') runs.push({ removed: [], added: [] });
    else runs.at(-1)?.[type === 'remove' ? 'removed' : 'added'].push(block);
  }
  return runs;
}

function buildBlocks(ops: readonly DiffOp[]): FileVersionDiff {
  const blocks: DiffChangeBlock[] = [];
  let truncated = false;
  for (const { removed, added } of changedRuns(ops)) {
    const [oldText, newText] = [joinBlocks(removed), joinBlocks(added)];
    // Drops empty runs, where both texts are empty, and runs whose joined texts turn out equal.
    // After this at least one side has text, which the last branch below relies on.
    if (oldText === newText) continue;
    const [before, after] = [limitMarkdown(oldText), limitMarkdown(newText)];
    truncated ||= before.truncated || after.truncated;
    // The old heading wins: changing "# A" to "# B" is listed under A. Text added where nothing
    // was removed takes its section from the new version.
    const section = removed[0]?.section ?? added[0]?.section ?? null;
    if (before.markdown && after.markdown)
      blocks.push({
        kind: 'replace',
        section,
        beforeMarkdown: before.markdown,
        afterMarkdown: after.markdown,
      });
    else if (after.markdown) blocks.push({ kind: 'add', section, markdown: after.markdown });
    else blocks.push({ kind: 'remove', section, markdown: before.markdown });
  }
  // The total is compared before the cut, so a 21st change sets the flag although 20 are returned.
  return { blocks: blocks.slice(0, MAX_BLOCKS), truncated: truncated || blocks.length > MAX_BLOCKS };
}

/** The changes that restoring `target` would make to the current text. */
export const buildFileVersionDiff = (current: string, target: string): FileVersionDiff =>
  buildBlocks(buildRawDiff(current, target));
