import type { Editor, Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { NodeSelection, type Transaction } from '@tiptap/pm/state';

/**
 * Tracks the position of a node, or of the selection, while the text is edited, for example during an upload. Returns a
 * function that stops tracking and returns
 * - `position`: null if the whole document was replaced, or if the selection is unchanged and can be used itself;
 * - `doc`: the current document, or the last one if the editor was closed.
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
