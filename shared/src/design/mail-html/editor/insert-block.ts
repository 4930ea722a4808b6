import { Extension, type ChainedCommands, type Editor, type JSONContent, type Range } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, Plugin, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

/**
 * Where a block comes that is inserted at a place: there, or below what stands around it and cannot hold the block, as the text
 * beside a logo.
 */
export function placeFor(doc: Node, at: number, { type = '' }: JSONContent): number {
  const place = doc.resolve(at);
  const block = doc.type.schema.nodes[type];
  const textDepth = place.parent.inlineContent ? place.depth : place.depth + 1;
  let depth = textDepth - 1;
  const holds = () => {
    const index = place.indexAfter(depth);
    return block !== undefined && place.node(depth).canReplaceWith(index, index, block);
  };
  while (depth > 0 && !holds()) depth -= 1;
  return depth === textDepth - 1 ? at : place.after(depth + 1);
}

/**
 * Inserts a block at the selection. A selected picture or block stays: the new one comes below it. What is typed next
 * stands after a new picture; while that is selected, the first letter would take its place.
 */
export const insertBlock = (chain: ChainedCommands, block: JSONContent): ChainedCommands =>
  chain
    .command(({ tr: { selection, doc }, commands }) => {
      const place = placeFor(doc, selection.to, block);
      return place !== selection.to || selection instanceof NodeSelection
        ? commands.insertContentAt(place, block)
        : commands.insertContent(block);
    })
    .command(({ tr }) => {
      dropBreaksAround(tr, tr);
      if (tr.selection instanceof NodeSelection) writeBelow(tr);
      return true;
    });

/** Goes to the place below a block, where what is written next has a line of its own. */
function writeBelow(tr: Transaction, end = tr.selection.to): Transaction {
  const below = tr.doc.resolve(end);
  const next = below.nodeAfter;
  const isLine = next?.isTextblock && next.content.size === 0;
  // Between two tables or pictures a browser would take the caret to the next text.
  if (next && !next.isAtom && !isLine) return tr.setSelection(new GapCursor(below));
  if (!isLine) tr.insert(end, tr.doc.type.schema.node('paragraph'));
  return tr.setSelection(TextSelection.create(tr.doc, end + 1));
}

const isBreak = (node: Node | null): boolean => node?.type.name === 'hardBreak';

/**
 * Between two lines of a paragraph a block takes the place of the break, which would be an empty line beside it. Gives the end of
 * what was inserted.
 */
function dropBreaksAround({ mapping }: Transaction, tr: Transaction): number {
  const inserted = { start: 0, end: 0 };
  mapping.maps.at(-1)?.forEach((_from, _to, start, end) => Object.assign(inserted, { start, end }));
  const above = tr.doc.resolve(Math.min(inserted.start, tr.doc.content.size));
  const below = tr.doc.resolve(Math.min(inserted.end, tr.doc.content.size));
  const done = tr.mapping.maps.length;
  if (above.parent !== below.parent) {
    if (below.parentOffset === 0 && isBreak(below.nodeAfter)) tr.delete(below.pos, below.pos + 1);
    if (!above.nodeAfter && isBreak(above.nodeBefore)) tr.delete(above.pos - 1, above.pos);
  }
  return tr.mapping.slice(done).map(below.pos);
}

const leaveBlock = (view: EditorView): false => {
  const { selection, tr } = view.state;
  if (!(selection instanceof NodeSelection)) return false;
  // Behind a picture within a text, the text goes on.
  const isInText = selection.node.isInline;
  view.dispatch(isInText ? tr.setSelection(TextSelection.create(tr.doc, selection.to)) : writeBelow(tr));
  return false;
};
const isLetter = ({ key, keyCode, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  // An input method hides which key it was.
  keyCode === 229 || (key.length === 1 && !ctrlKey && !metaKey);

/**
 * A block that is selected while the text has no focus cannot be selected by a press: the browser would set the caret beside it,
 * and "Delete" take a letter there.
 */
const forgetBlock = (view: EditorView): false => {
  const { selection, doc, tr } = view.state;
  const text =
    Selection.findFrom(doc.resolve(selection.to), 1, true) ?? Selection.findFrom(selection.$from, -1, true);
  if (selection instanceof NodeSelection && !view.hasFocus() && text) view.dispatch(tr.setSelection(text));
  return false;
};

/**
 * A selected table or picture stays whatever is typed or pasted: the engine would put that in its place. It selects by itself the
 * one above a line that is deleted. Behind a pasted one it would go on in the next line.
 */
export const WriteBelowBlocks = Extension.create({
  name: 'writeBelowBlocks',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyDown: (view, event) => isLetter(event) && leaveBlock(view),
        handlePaste: leaveBlock,
        handleDOMEvents: { mousedown: forgetBlock },
        // Read back from the browser, the place below a block would be the beginning of the next line.
        createSelectionBetween: ({ state: { selection } }, { pos }, head) =>
          selection instanceof GapCursor && [pos, head.pos].every((at) => at === selection.from)
            ? selection
            : null,
      },
      appendTransaction: (transactions, _, { tr }) => {
        const pasted = transactions.find((transaction) => transaction.getMeta('uiEvent') === 'paste');
        if (!pasted) return null;
        const at = dropBreaksAround(pasted, tr);
        const place = tr.doc.resolve(at);
        // In the middle of a text the paragraph behind the block has been opened as well.
        const end = place.depth > 0 && place.parentOffset === 0 ? place.before() : place.pos;
        const last = tr.doc.resolve(end).nodeBefore;
        if (last?.type.spec.group?.includes('list'))
          return tr.setSelection(Selection.near(tr.doc.resolve(end), -1));
        return last?.isBlock && (last.isAtom || last.type.name === 'table') ? writeBelow(tr, end) : tr;
      },
    }),
  ],
});

/**
 * Holds the place of the selection, or another one, for something that comes later, while the text goes on being written. Gives
 * it once that is there, or nothing where the user still stands there, and the text as it is or was when the editor was closed.
 */
export function holdPlace(editor: Editor, node?: Range): () => { place: Range | null; doc: Node } {
  const { selection } = editor.state;
  let known = editor.state.doc;
  let place: Range | null = node ?? {
    from: selection instanceof NodeSelection ? selection.to : selection.from,
    to: selection.to,
  };
  // What is written right before a node is not part of it.
  const side = node ? 1 : -1;
  const follow = ({ transaction: { before, mapping } }: { transaction: Transaction }) => {
    // Otherwise it is another document altogether.
    if (place && before === known)
      place = { from: mapping.map(place.from, side), to: mapping.map(place.to, -1) };
    else place = null;
    known = editor.state.doc;
  };
  editor.on('transaction', follow);
  return () => {
    editor.off('transaction', follow);
    const isStill = !node && !editor.isDestroyed && editor.state.selection.eq(selection);
    return { place: isStill ? null : place, doc: known };
  };
}
