import { Extension } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import { NodeSelection, Plugin, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { insertedRange, moveCaretBelow, removeAdjacentBreaks } from './insert-block';

/**
 * Prevents typing and pasting from replacing a selected table or image, which the engine also selects when the line
 * below is deleted. After pasting a block, the caret is moved below it.
 */
export const ProtectSelectedBlock = Extension.create({
  name: 'protectSelectedBlock',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        // These handlers return false, so that the editor then handles the event at the new selection.
        handleKeyDown: (view, event) => isTextKey(event) && moveCaretBehindBlock(view),
        handlePaste: moveCaretBehindBlock,
        handleDOMEvents: { mousedown: deselectBlockBeforeFocus },
        // Keeps a gap cursor, which the browser reports as the start of the next line.
        createSelectionBetween: ({ state: { selection } }, { pos }, head) =>
          selection instanceof GapCursor && [pos, head.pos].every((position) => position === selection.from)
            ? selection
            : null,
      },
      appendTransaction: (transactions, _, { tr }) => {
        const pasted = transactions.find((transaction) => transaction.getMeta('uiEvent') === 'paste');
        if (!pasted) return null;
        const endOfContent = removeAdjacentBreaks(tr, insertedRange(pasted));
        return placeCaretAfterPaste(tr, endOfContent);
      },
    }),
  ],
});

const isTextKey = ({ key, keyCode, ctrlKey, metaKey }: KeyboardEvent): boolean =>
  // 229 is any key during a composition.
  keyCode === 229 || (key.length === 1 && !ctrlKey && !metaKey);

function moveCaretBehindBlock(view: EditorView): false {
  const { selection, tr } = view.state;
  if (!(selection instanceof NodeSelection)) return false;
  // Behind an inline image, the text continues in the same line.
  const isInText = selection.node.isInline;
  view.dispatch(isInText ? tr.setSelection(TextSelection.create(tr.doc, selection.to)) : moveCaretBelow(tr));
  return false;
}

/**
 * Deselects a block before the editor gets the focus. Otherwise pressing the selected block would only set the
 * browser's caret beside it, and "Delete" would delete a letter there.
 */
function deselectBlockBeforeFocus(view: EditorView): false {
  const { selection, doc, tr } = view.state;
  const text =
    Selection.findFrom(doc.resolve(selection.to), 1, true) ?? Selection.findFrom(selection.$from, -1, true);
  if (selection instanceof NodeSelection && !view.hasFocus() && text) view.dispatch(tr.setSelection(text));
  return false;
}

/** Moves the caret below a pasted table or image, or to the end of a pasted list. Other content keeps it. */
function placeCaretAfterPaste(tr: Transaction, endOfContent: number): Transaction {
  const position = tr.doc.resolve(endOfContent);
  // If the content was pasted into a paragraph, its end is at the start of the split paragraph's second part.
  const end = position.depth > 0 && position.parentOffset === 0 ? position.before() : position.pos;
  const last = tr.doc.resolve(end).nodeBefore;
  if (last?.type.spec.group?.includes('list'))
    return tr.setSelection(Selection.near(tr.doc.resolve(end), -1));
  return last?.isBlock && (last.isAtom || last.type.name === 'table') ? moveCaretBelow(tr, end) : tr;
}
