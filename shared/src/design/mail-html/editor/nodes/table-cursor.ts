import { Extension } from '@tiptap/core';
import { GapCursor } from '@tiptap/pm/gapcursor';
import type { ResolvedPos } from '@tiptap/pm/model';
import { Plugin, TextSelection } from '@tiptap/pm/state';
import { CellSelection, isInTable } from '@tiptap/pm/tables';
import type { EditorView } from '@tiptap/pm/view';

const ARROWS: Readonly<Record<string, readonly ['left' | 'right' | 'up' | 'down', -1 | 1]>> = {
  ArrowLeft: ['left', -1],
  ArrowRight: ['right', 1],
  ArrowUp: ['up', -1],
  ArrowDown: ['down', 1],
};

/**
 * The position beside the table that an arrow key leaves; null if there is a line to move to. Boxes that contain only
 * the table are left as well.
 */
function findPositionBeside($from: ResolvedPos, isVertical: boolean, side: -1 | 1): ResolvedPos | null {
  for (let depth = $from.depth - 1; depth >= 0; depth -= 1) {
    const parent = $from.node(depth);
    const child = $from.node(depth + 1);
    if (child.type.name === 'table' && (depth === 0 || parent.childCount > 1)) {
      const position = $from.doc.resolve(side < 0 ? $from.before(depth + 1) : $from.after(depth + 1));
      const next = side < 0 ? position.nodeBefore : position.nodeAfter;
      return next?.isTextblock ? null : position;
    }
    const isAtEdge = side < 0 ? $from.index(depth) === 0 : $from.indexAfter(depth) === parent.childCount;
    // Up and Down can leave a row from any cell.
    if (!isAtEdge && !(isVertical && parent.type.name === 'tableRow')) return null;
  }
  return null;
}

function leaveTable(view: EditorView, { key, shiftKey, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  const { selection, tr } = view.state;
  const [direction, side] = ARROWS[key] ?? [];
  if (!direction || !side || shiftKey || ctrlKey || metaKey || altKey) return false;
  if (!(selection instanceof TextSelection) || !selection.empty || !view.endOfTextblock(direction))
    return false;
  const position = findPositionBeside(selection.$from, /up|down/.test(direction), side);
  if (position) view.dispatch(tr.setSelection(new GapCursor(position)).scrollIntoView());
  return position !== null;
}

/** Sets the caret above a table at the start of the mail when the space above it is pressed. */
function setCaretAbove(view: EditorView, _position: number, { clientY }: MouseEvent): boolean {
  const top = view.dom.firstElementChild?.getBoundingClientRect().top ?? 0;
  const { doc, tr } = view.state;
  if (clientY >= top || doc.firstChild?.isTextblock) return false;
  view.dispatch(tr.setSelection(new GapCursor(doc.resolve(0))));
  return true;
}

/** Selects the line. By default a triple click selects the cell, which in many mails contains the whole text. */
function selectLine(view: EditorView, start: number): boolean {
  const { doc, tr } = view.state;
  const position = doc.resolve(start);
  if (!position.parent.isTextblock) return false;
  view.dispatch(tr.setSelection(TextSelection.create(doc, position.start(), position.end())));
  return true;
}

/** Allows to set the caret before and after tables, also where there is no line. */
export const TableCursor = Extension.create({
  name: 'tableCursor',
  // Before the default table keys, which move to the next cell.
  priority: 1000,
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyDown: leaveTable,
        handleClick: setCaretAbove,
        handleTripleClick: selectLine,
        // Pasted cells replace others only if cells are selected; by default they also overwrite those next to the
        // caret.
        handlePaste: (view, _event, slice) => {
          const { selection, tr } = view.state;
          const hasCells = slice.content.firstChild?.type.name === 'table';
          if (!hasCells || !isInTable(view.state) || selection instanceof CellSelection) return false;
          view.dispatch(
            tr.replaceSelection(slice).scrollIntoView().setMeta('paste', true).setMeta('uiEvent', 'paste'),
          );
          return true;
        },
      },
    }),
  ],
});
