import type { ClipboardEvent } from 'react';
import { escapeHtml } from '@/design/mail-html/sanitize/escape-html';
import { asText } from '@/design/values/spreadsheet';

/** What is selected of an element. */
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
 * What is selected of each row inside `table`, cell by cell; no rows where other text is selected too, which would be lost.
 * Part of one row comes without the cells beside it; of several rows, the columns stay below each other.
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

/** The element with a line of its own that a text stands in. */
function lineOf(node: Text): Element | null {
  let element = node.parentElement;
  while (element && /^(?:inline|contents)$/.test(getComputedStyle(element).display))
    element = element.parentElement;
  return element;
}

/**
 * What is selected of a cell. Texts below or beside each other stay apart; initials in place of a picture are no part of
 * it, nor are buttons that only open the rest of a text.
 */
function textOf(cell: Element, selection: Range): string {
  const nodes = document.createTreeWalker(cell, NodeFilter.SHOW_TEXT);
  let text = '';
  let line: Element | null = null;
  for (let node = nodes.nextNode() as Text | null; node; node = nodes.nextNode() as Text | null) {
    if (!selection.intersectsNode(node) || node.parentElement?.closest('[data-toggle],[aria-hidden=true]'))
      continue;
    const { startContainer, startOffset, endContainer, endOffset } = selection;
    const from = node === startContainer ? startOffset : 0;
    const part = node.data.slice(from, node === endContainer ? endOffset : undefined);
    const next = lineOf(node);
    text += next === line ? part : ` ${part}`;
    line = next;
  }
  return text.replaceAll(/\s+/g, ' ').trim();
}

/** Selected rows are copied as rows and columns; else a spreadsheet gets each cell in a line of its own. */
export function copyRows(event: ClipboardEvent): void {
  if (event.defaultPrevented) return;
  const rows = selectedRows(event.currentTarget, '[role="table"] > [role="row"]', textOf).filter((cells) =>
    cells.some(Boolean),
  );
  // A single text is copied as it is.
  if (rows.flat().filter(Boolean).length < 2) return;
  event.preventDefault();
  const lines = rows.map(
    (cells) => `<tr>${cells.map((cell) => `<td${asText(cell)}>${escapeHtml(cell)}</td>`).join('')}</tr>`,
  );
  event.clipboardData.setData('text/plain', rows.map((cells) => cells.join('\t')).join('\n'));
  event.clipboardData.setData('text/html', `<table>${lines.join('')}</table>`);
}
