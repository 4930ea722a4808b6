import { Extension, type ChainedCommands, type Editor, type JSONContent, type Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, Plugin, TextSelection, type Transaction } from '@tiptap/pm/state';

/**
 * Inserts a block at the selection. A selected picture or block stays: the new one comes below it. What is typed next
 * stands after a new picture; while that is selected, the first letter would take its place.
 */
export const insertBlock = (chain: ChainedCommands, block: JSONContent): ChainedCommands =>
  chain
    .command(({ tr: { selection }, commands }) =>
      selection instanceof NodeSelection
        ? commands.insertContentAt(selection.to, block)
        : commands.insertContent(block),
    )
    .command(({ tr }) => {
      writeBelow(tr);
      return true;
    });

function writeBelow(tr: Transaction): Transaction {
  const { selection, doc } = tr;
  if (!(selection instanceof NodeSelection)) return tr;
  if (!doc.resolve(selection.to).nodeAfter?.isTextblock)
    tr.insert(selection.to, doc.type.schema.node('paragraph'));
  return tr.setSelection(TextSelection.create(tr.doc, selection.to + 1));
}

/** The engine selects a block that it pastes last: the first letter typed would take its place, too. */
export const WriteBelowPasted = Extension.create({
  name: 'writeBelowPasted',
  addProseMirrorPlugins: () => [
    new Plugin({
      appendTransaction: (transactions, _, { selection, tr }) =>
        selection instanceof NodeSelection &&
        transactions.some((transaction) => transaction.getMeta('uiEvent') === 'paste')
          ? writeBelow(tr)
          : null,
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
