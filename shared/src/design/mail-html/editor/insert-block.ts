import { Extension, type ChainedCommands, type Editor, type JSONContent, type Range } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, Plugin, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

/**
 * Finds the position to insert a block: the given one, or the next one after the parents that cannot contain the block,
 * such as the text beside a logo.
 */
export function findInsertPosition(doc: Node, start: number, { type = '' }: JSONContent): number {
  const position = doc.resolve(start);
  const block = doc.type.schema.nodes[type];
  const textDepth = position.parent.inlineContent ? position.depth : position.depth + 1;
  let depth = textDepth - 1;
  const canContainBlock = () => {
    const index = position.indexAfter(depth);
    return block !== undefined && position.node(depth).canReplaceWith(index, index, block);
  };
  while (depth > 0 && !canContainBlock()) depth -= 1;
  return depth === textDepth - 1 ? start : position.after(depth + 1);
}

/**
 * Inserts a block at the selection, or below a selected block instead of replacing it. Afterwards the caret is behind
 * the new block; if the block stayed selected, typing would replace it.
 */
export const insertBlock = (chain: ChainedCommands, block: JSONContent): ChainedCommands =>
  chain
    .command(({ tr: { selection, doc }, commands }) => {
      const position = findInsertPosition(doc, selection.to, block);
      return position !== selection.to || selection instanceof NodeSelection
        ? commands.insertContentAt(position, block)
        : commands.insertContent(block);
    })
    .command(({ tr }) => {
      removeAdjacentBreaks(tr, tr);
      if (tr.selection instanceof NodeSelection) moveCaretBelow(tr);
      return true;
    });

/** Moves the caret below a block, into an empty line. */
function moveCaretBelow(tr: Transaction, end = tr.selection.to): Transaction {
  const below = tr.doc.resolve(end);
  const next = below.nodeAfter;
  const isLine = next?.isTextblock && next.content.size === 0;
  // Between two tables or images the browser cannot show a caret, so a gap cursor is needed.
  if (next && !next.isAtom && !isLine) return tr.setSelection(new GapCursor(below));
  if (!isLine) tr.insert(end, tr.doc.type.schema.node('paragraph'));
  return tr.setSelection(TextSelection.create(tr.doc, end + 1));
}

const isBreak = (node: Node | null): boolean => node?.type.name === 'hardBreak';

/**
 * Removes line breaks next to an inserted block, which would become empty lines. Returns the end position of the
 * inserted content.
 */
function removeAdjacentBreaks({ mapping }: Transaction, tr: Transaction): number {
  const inserted = { start: 0, end: 0 };
  mapping.maps.at(-1)?.forEach((_from, _to, start, end) => Object.assign(inserted, { start, end }));
  const above = tr.doc.resolve(Math.min(inserted.start, tr.doc.content.size));
  const below = tr.doc.resolve(Math.min(inserted.end, tr.doc.content.size));
  const previousSteps = tr.mapping.maps.length;
  if (above.parent !== below.parent) {
    if (below.parentOffset === 0 && isBreak(below.nodeAfter)) tr.delete(below.pos, below.pos + 1);
    if (!above.nodeAfter && isBreak(above.nodeBefore)) tr.delete(above.pos - 1, above.pos);
  }
  return tr.mapping.slice(previousSteps).map(below.pos);
}

const leaveBlock = (view: EditorView): false => {
  const { selection, tr } = view.state;
  if (!(selection instanceof NodeSelection)) return false;
  // Behind an inline image, the text continues in the same line.
  const isInText = selection.node.isInline;
  view.dispatch(isInText ? tr.setSelection(TextSelection.create(tr.doc, selection.to)) : moveCaretBelow(tr));
  return false;
};
const isTextKey = ({ key, keyCode, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  // 229 is any key during a composition.
  keyCode === 229 || (key.length === 1 && !ctrlKey && !metaKey);

/**
 * Deselects a block before the editor gets the focus. Otherwise pressing the selected block would only set the
 * browser's caret beside it, and "Delete" would delete a letter there.
 */
const deselectBlock = (view: EditorView): false => {
  const { selection, doc, tr } = view.state;
  const text =
    Selection.findFrom(doc.resolve(selection.to), 1, true) ?? Selection.findFrom(selection.$from, -1, true);
  if (selection instanceof NodeSelection && !view.hasFocus() && text) view.dispatch(tr.setSelection(text));
  return false;
};

/**
 * Prevents typing and pasting from replacing a selected table or image, which the engine also selects when the line
 * below is deleted. After pasting a block, the caret is moved behind it.
 */
export const InsertBelowBlocks = Extension.create({
  name: 'insertBelowBlocks',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyDown: (view, event) => isTextKey(event) && leaveBlock(view),
        handlePaste: leaveBlock,
        handleDOMEvents: { mousedown: deselectBlock },
        // Keeps a gap cursor, which the browser reports as the start of the next line.
        createSelectionBetween: ({ state: { selection } }, { pos }, head) =>
          selection instanceof GapCursor && [pos, head.pos].every((position) => position === selection.from)
            ? selection
            : null,
      },
      appendTransaction: (transactions, _, { tr }) => {
        const pasted = transactions.find((transaction) => transaction.getMeta('uiEvent') === 'paste');
        if (!pasted) return null;
        const position = tr.doc.resolve(removeAdjacentBreaks(pasted, tr));
        // If the block was pasted into a paragraph, the position is at the start of the split paragraph's second part.
        const end = position.depth > 0 && position.parentOffset === 0 ? position.before() : position.pos;
        const last = tr.doc.resolve(end).nodeBefore;
        if (last?.type.spec.group?.includes('list'))
          return tr.setSelection(Selection.near(tr.doc.resolve(end), -1));
        return last?.isBlock && (last.isAtom || last.type.name === 'table') ? moveCaretBelow(tr, end) : tr;
      },
    }),
  ],
});

/**
 * Tracks the selection, or the position of a node, while the text is edited, for example during an upload. Returns a
 * function that stops tracking and returns the current position (null if the selection did not change) and the
 * document, which is the last one if the editor was closed.
 */
export function trackPosition(editor: Editor, node?: Range): () => { position: Range | null; doc: Node } {
  const { selection } = editor.state;
  let currentDoc = editor.state.doc;
  let position: Range | null = node ?? {
    from: selection instanceof NodeSelection ? selection.to : selection.from,
    to: selection.to,
  };
  // Text inserted directly before a node is not part of it.
  const side = node ? 1 : -1;
  const onTransaction = ({ transaction: { before, mapping } }: { transaction: Transaction }) => {
    // Otherwise the whole document was replaced.
    if (position && before === currentDoc)
      position = { from: mapping.map(position.from, side), to: mapping.map(position.to, -1) };
    else position = null;
    currentDoc = editor.state.doc;
  };
  editor.on('transaction', onTransaction);
  return () => {
    editor.off('transaction', onTransaction);
    const isUnchanged = !node && !editor.isDestroyed && editor.state.selection.eq(selection);
    return { position: isUnchanged ? null : position, doc: currentDoc };
  };
}
