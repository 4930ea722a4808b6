import { Extension } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { Plugin, TextSelection, type Transaction } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

type Part = readonly [from: number, to: number];

const isCell = ({ type }: Node): boolean => /^table(?:Cell|Header)$/.test(type.name);

/** Divides a range at the cells of all tables that it contains only partially. */
function divideAtCells(doc: Node, from: number, to: number): Part[] {
  const position = doc.resolve(from);
  const sharedStart = position.start(position.sharedDepth(to));
  const parts: Part[] = [];
  let start = from;
  doc.nodesBetween(from, to, (node, at) => {
    const end = at + node.nodeSize;
    // Contains the whole range.
    if (at < sharedStart) return true;
    if (isCell(node)) {
      parts.push(...divideAtCells(doc, Math.max(from, at + 1), Math.min(to, end - 1)));
      start = Math.max(start, end);
      return false;
    }
    const isPartial = at < from || end > to;
    if (node.type.name === 'table' && isPartial) {
      if (at > start) parts.push([start, at]);
      start = end;
    }
    return isPartial || node.type.name === 'tableRow';
  });
  if (to > start) parts.push([start, to]);
  return parts;
}

/** Deletes a part. Of a cell that is selected completely, the first line remains with its formatting. */
function deletePart(tr: Transaction, [from, to]: Part): void {
  const [start, end] = [tr.doc.resolve(from), tr.doc.resolve(to)];
  const isWholeCell = isCell(start.parent) && start.parent === end.parent && start.parentOffset === 0;
  const isSpacer = isWholeCell && start.parent.children.every(({ type }) => type.name === 'untouchedBlock');
  if (!isSpacer) tr.delete(isWholeCell && start.nodeAfter?.isTextblock ? from + 1 : from, to);
}

/**
 * Deletes a text selection that begins or ends inside of a table, without removing cells: by default the engine joins
 * the text on both sides, and the other cells of the row move to the left. Returns false for all other selections.
 */
export function deleteAcrossCells(tr: Transaction): boolean {
  const { selection, doc } = tr;
  if (!(selection instanceof TextSelection) || selection.empty) return false;
  const parts = divideAtCells(doc, selection.from, selection.to);
  if (parts.length < 2) return false;
  for (const part of parts.toReversed()) deletePart(tr, part);
  tr.setSelection(TextSelection.near(tr.doc.resolve(selection.from), -1)).scrollIntoView();
  return true;
}

function deleteSelected(view: EditorView, event?: string): boolean {
  const { tr } = view.state;
  const isDeleted = deleteAcrossCells(tr);
  if (isDeleted) view.dispatch(event ? tr.setMeta('uiEvent', event) : tr);
  return isDeleted;
}

function handleKeyDown(view: EditorView, { key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  if (key === 'Backspace' || key === 'Delete') return deleteSelected(view);
  // The key is then handled at the caret.
  if (key === 'Enter' || (key.length === 1 && !ctrlKey && !metaKey)) deleteSelected(view);
  return false;
}

function handleCut(view: EditorView, event: ClipboardEvent): boolean {
  const { dom, text } = view.serializeForClipboard(view.state.selection.content());
  if (!event.clipboardData || !deleteSelected(view, 'cut')) return false;
  event.clipboardData.setData('text/html', dom.innerHTML);
  event.clipboardData.setData('text/plain', text);
  event.preventDefault();
  return true;
}

/** Such a selection cannot be dragged, as the engine would delete it in its own way. */
function handleDragStart({ state }: EditorView, event: DragEvent): boolean {
  if (deleteAcrossCells(state.tr)) event.preventDefault();
  return event.defaultPrevented;
}

/** Deleting or replacing text never moves the cells of a table. */
export const DeleteAcrossCells = Extension.create({
  name: 'deleteAcrossCells',
  priority: 1000,
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyDown,
        handlePaste: (view) => {
          deleteSelected(view);
          return false;
        },
        handleDOMEvents: { cut: handleCut, dragstart: handleDragStart },
      },
    }),
  ],
});
