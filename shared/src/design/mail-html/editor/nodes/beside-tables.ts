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

/** The end of the table that an arrow leaves, where there is no line to go to. Boxes with nothing but it in them are left at once. */
function placeBeside($from: ResolvedPos, isVertical: boolean, side: -1 | 1): ResolvedPos | null {
  for (let depth = $from.depth - 1; depth >= 0; depth -= 1) {
    const parent = $from.node(depth);
    const child = $from.node(depth + 1);
    if (child.type.name === 'table' && (depth === 0 || parent.childCount > 1)) {
      const place = $from.doc.resolve(side < 0 ? $from.before(depth + 1) : $from.after(depth + 1));
      const next = side < 0 ? place.nodeBefore : place.nodeAfter;
      return next?.isTextblock ? null : place;
    }
    const isAtEdge = side < 0 ? $from.index(depth) === 0 : $from.indexAfter(depth) === parent.childCount;
    // Up and down leave a row from each of its cells.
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
  const place = placeBeside(selection.$from, /up|down/.test(direction), side);
  if (place) view.dispatch(tr.setSelection(new GapCursor(place)).scrollIntoView());
  return place !== null;
}

/** A press above a table that begins the mail. */
function pressAbove(view: EditorView, _place: number, { clientY }: MouseEvent): boolean {
  const top = view.dom.firstElementChild?.getBoundingClientRect().top ?? 0;
  const { doc, tr } = view.state;
  if (clientY >= top || doc.firstChild?.isTextblock) return false;
  view.dispatch(tr.setSelection(new GapCursor(doc.resolve(0))));
  return true;
}

/** Selects the line. The engine would select the cell, which holds the whole text of many mails. */
function selectLine(view: EditorView, at: number): boolean {
  const { doc, tr } = view.state;
  const place = doc.resolve(at);
  if (!place.parent.isTextblock) return false;
  view.dispatch(tr.setSelection(TextSelection.create(doc, place.start(), place.end())));
  return true;
}

/** The places before and after a table take keys, also where no line is. */
export const BesideTables = Extension.create({
  name: 'besideTables',
  // The engine's own keys would go on to the next cell.
  priority: 1000,
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyDown: leaveTable,
        handleClick: pressAbove,
        handleTripleClick: selectLine,
        // Only over selected cells does the engine lay pasted ones: elsewhere they would overwrite those beside the caret.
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
