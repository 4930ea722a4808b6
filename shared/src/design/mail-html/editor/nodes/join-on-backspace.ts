import { Extension, type Editor } from '@tiptap/core';
import { Selection } from '@tiptap/pm/state';

/** Joins a line of a quote with the one above. By default Backspace splits the quote. */
function joinQuotedLines({ state: { selection }, commands }: Editor): boolean {
  const { $from, empty } = selection;
  const isInQuote = $from.depth > 1 && $from.node(-1).type.name === 'blockquote';
  if (!empty || $from.parentOffset || !isInQuote || !$from.index(-1)) return false;
  return commands.joinBackward() || commands.selectNodeBackward();
}

/** Removes the empty line left by a deleted list item and joins both parts of the list, to continue its numbering. */
function joinLists({ state: { selection, tr }, view }: Editor): boolean {
  const { $from, empty } = selection;
  if (!empty || !$from.depth || $from.parent.childCount) return false;
  const [parent, index] = [$from.node(-1), $from.index(-1)];
  const above = parent.maybeChild(index - 1);
  if (!above?.type.name.endsWith('List') || above.type !== parent.maybeChild(index + 1)?.type) return false;
  const position = $from.before();
  tr.delete(position, $from.after()).join(position);
  view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(position - 1), -1)).scrollIntoView());
  return true;
}

/** Whether the caret is at the end of a cell or box. */
function isAtEndOfBox({ state: { selection } }: Editor): boolean {
  const { $from: caret, empty } = selection;
  if (!empty || caret.parentOffset < caret.parent.content.size) return false;
  for (let depth = caret.depth - 1; depth > 0; depth -= 1) {
    const box = caret.node(depth);
    if (box.type.spec.isolating) return true;
    if (caret.indexAfter(depth) < box.childCount) return false;
  }
  return false;
}

export const JoinOnBackspace = Extension.create({
  name: 'joinOnBackspace',
  addKeyboardShortcuts: () => ({
    Backspace: ({ editor }) => joinQuotedLines(editor) || joinLists(editor),
    // Returning true ignores the key: at the end of a list, the row below would be joined with its cell.
    Delete: ({ editor }) => isAtEndOfBox(editor),
  }),
});
