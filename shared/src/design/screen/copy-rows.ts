import type { ClipboardEvent } from 'react';
import { escapeHtml } from '@/design/mail-html/sanitize/escape-html';
import { spreadsheetStyle } from '@/design/values/spreadsheet';

/** The selected part of an element. */
export function selectedPart(element: Element, selection: Range): DocumentFragment {
  const part = document.createRange();
  part.selectNodeContents(element);
  if (
    part.compareBoundaryPoints(Range.END_TO_START, selection) >= 0 ||
    part.compareBoundaryPoints(Range.START_TO_END, selection) <= 0
  )
    return document.createDocumentFragment();
  if (part.compareBoundaryPoints(Range.START_TO_START, selection) < 0)
    part.setStart(selection.startContainer, selection.startOffset);
  if (part.compareBoundaryPoints(Range.END_TO_END, selection) > 0)
    part.setEnd(selection.endContainer, selection.endOffset);
  return part.cloneContents();
}

/**
 * The selected cells of each row. Empty if text outside of the table is selected as well, as it would be lost. Within a
 * single row only selected cells are returned; for several rows all cells, to keep the columns aligned.
 */
export function selectedRows<Cell>(
  table: Element,
  rowSelector: string,
  read: (cell: Element, selection: Range) => Cell,
): Cell[][] {
  const selected = getSelection();
  const selection = selected?.rangeCount ? selected.getRangeAt(0) : null;
  if (!selection || String(selection).trim() !== selectedPart(table, selection).textContent.trim()) return [];
  const rows = [...table.querySelectorAll(rowSelector)].filter((row) => selection.intersectsNode(row));
  return rows.map((row) =>
    [...row.children]
      .filter((cell) => rows.length > 1 || selection.intersectsNode(cell))
      .map((cell) => read(cell, selection)),
  );
}

/** The closest ancestor that is not inline. */
function blockOf(node: Text): Element | null {
  let element = node.parentElement;
  while (element && /^(?:inline|contents)$/.test(getComputedStyle(element).display))
    element = element.parentElement;
  return element;
}

/**
 * The selected text of a cell. Separates blocks by spaces; skips avatar initials and buttons that expand a text.
 */
function textOf(cell: Element, selection: Range): string {
  const nodes = document.createTreeWalker(cell, NodeFilter.SHOW_TEXT);
  let text = '';
  let block: Element | null = null;
  for (let node = nodes.nextNode() as Text | null; node; node = nodes.nextNode() as Text | null) {
    if (!selection.intersectsNode(node) || node.parentElement?.closest('[data-toggle],[aria-hidden=true]'))
      continue;
    const { startContainer, startOffset, endContainer, endOffset } = selection;
    const from = node === startContainer ? startOffset : 0;
    const part = node.data.slice(from, node === endContainer ? endOffset : undefined);
    const next = blockOf(node);
    text += next === block ? part : ` ${part}`;
    block = next;
  }
  return text.replaceAll(/\s+/g, ' ').trim();
}

/** Copies selected rows as a table; by default a spreadsheet would paste each cell into its own row. */
export function copyRows(event: ClipboardEvent): void {
  if (event.defaultPrevented) return;
  const rows = selectedRows(event.currentTarget, '[role="table"] > [role="row"]', textOf).filter((cells) =>
    cells.some(Boolean),
  );
  // A single cell uses the default copy.
  if (rows.flat().filter(Boolean).length < 2) return;
  event.preventDefault();
  const lines = rows.map(
    (cells) =>
      `<tr>${cells.map((cell) => `<td${spreadsheetStyle(cell)}>${escapeHtml(cell)}</td>`).join('')}</tr>`,
  );
  event.clipboardData.setData('text/plain', rows.map((cells) => cells.join('\t')).join('\n'));
  event.clipboardData.setData('text/html', `<table>${lines.join('')}</table>`);
}
