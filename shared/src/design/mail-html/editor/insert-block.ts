import type { ChainedCommands, JSONContent } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { deleteAcrossCells } from './nodes/delete-across-cells';

/**
 * Finds the position to insert a block: the given one, or the next one after the parents that cannot contain the block,
 * such as the text beside a logo.
 */
export function findInsertPosition(doc: Node, start: number, { type = '' }: JSONContent): number {
  const position = doc.resolve(start);
  const blockType = doc.type.schema.nodes[type];
  /** The depth of the innermost node that contains blocks instead of text. */
  const innermost = position.parent.inlineContent ? position.depth - 1 : position.depth;
  let depth = innermost;
  const canContainBlock = () => {
    const index = position.indexAfter(depth);
    return blockType !== undefined && position.node(depth).canReplaceWith(index, index, blockType);
  };
  while (depth > 0 && !canContainBlock()) depth -= 1;
  return depth === innermost ? start : position.after(depth + 1);
}

/**
 * Inserts a block at the selection, or below a selected block instead of replacing it. Afterwards the caret is below
 * the new block; if the block stayed selected, typing would replace it.
 */
export const insertBlock = (chain: ChainedCommands, block: JSONContent): ChainedCommands =>
  chain
    .command(({ tr }) => deleteAcrossCells(tr) || true)
    .command(({ tr: { selection, doc }, commands }) => {
      const position = findInsertPosition(doc, selection.to, block);
      return position !== selection.to || selection instanceof NodeSelection
        ? commands.insertContentAt(position, block)
        : commands.insertContent(block);
    })
    .command(({ tr }) => {
      removeAdjacentBreaks(tr, insertedRange(tr));
      if (tr.selection instanceof NodeSelection) moveCaretBelow(tr);
      return true;
    });

/** Moves the caret below a block that ends at `end`, into an empty line. */
export function moveCaretBelow(tr: Transaction, end = tr.selection.to): Transaction {
  const below = tr.doc.resolve(end);
  const next = below.nodeAfter;
  const isEmptyLine = next?.isTextblock && next.content.size === 0;
  // Between two tables or images the browser cannot show a caret, so a gap cursor is needed.
  if (next && !next.isAtom && !isEmptyLine) return tr.setSelection(new GapCursor(below));
  if (!isEmptyLine) tr.insert(end, tr.doc.type.schema.node('paragraph'));
  return tr.setSelection(TextSelection.create(tr.doc, end + 1));
}

interface InsertedRange {
  start: number;
  end: number;
}

/** Returns the range of the content that a transaction inserted last. */
export function insertedRange({ mapping }: Transaction): InsertedRange {
  let range = { start: 0, end: 0 };
  mapping.maps.at(-1)?.forEach((_oldStart, _oldEnd, start, end) => {
    range = { start, end };
  });
  return range;
}

const isBreak = (node: Node | null): boolean => node?.type.name === 'hardBreak';

/**
 * Removes the line breaks before and after inserted content, which would become empty lines. Returns the content's new
 * end position.
 */
export function removeAdjacentBreaks(tr: Transaction, { start, end }: InsertedRange): number {
  const above = tr.doc.resolve(Math.min(start, tr.doc.content.size));
  const below = tr.doc.resolve(Math.min(end, tr.doc.content.size));
  const previousSteps = tr.mapping.maps.length;
  if (above.parent !== below.parent) {
    if (below.parentOffset === 0 && isBreak(below.nodeAfter)) tr.delete(below.pos, below.pos + 1);
    if (!above.nodeAfter && isBreak(above.nodeBefore)) tr.delete(above.pos - 1, above.pos);
  }
  return tr.mapping.slice(previousSteps).map(below.pos);
}
