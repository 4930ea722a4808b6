import type { ClipboardEvent } from 'react';
import { escapeHtml } from '@/design/mail-html/sanitize/escape-html';
import { asText } from '@/design/values/spreadsheet';

/** What is selected of an element. */
function selectedPart(element: Element, selection: Range): DocumentFragment {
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
export function selectedRows(table: Element, rowSelector: string): DocumentFragment[][] {
  const selected = getSelection();
  const selection = selected?.rangeCount ? selected.getRangeAt(0) : null;
  if (!selection || String(selection).trim() !== selectedPart(table, selection).textContent.trim()) return [];
  const rows = [...table.querySelectorAll(rowSelector)].filter((row) => selection.intersectsNode(row));
  return rows.map((row) =>
    [...row.children]
      .filter((cell) => rows.length > 1 || selection.intersectsNode(cell))
      .map((cell) => selectedPart(cell, selection)),
  );
}

/** Buttons that only open the rest of a text are no part of it. */
function textOf(content: DocumentFragment): string {
  for (const toggle of content.querySelectorAll('[data-toggle]')) toggle.remove();
  return content.textContent.replaceAll(/\s+/g, ' ').trim();
}

/** Selected rows are copied as rows and columns; else a spreadsheet gets each cell in a line of its own. */
export function copyRows(event: ClipboardEvent): void {
  if (event.defaultPrevented) return;
  const rows = selectedRows(event.currentTarget, '[role="table"] > [role="row"]')
    .map((cells) => cells.map(textOf))
    .filter((cells) => cells.some(Boolean));
  // A single text is copied as it is.
  if (rows.flat().filter(Boolean).length < 2) return;
  event.preventDefault();
  const lines = rows.map(
    (cells) => `<tr>${cells.map((cell) => `<td${asText(cell)}>${escapeHtml(cell)}</td>`).join('')}</tr>`,
  );
  event.clipboardData.setData('text/plain', rows.map((cells) => cells.join('\t')).join('\n'));
  event.clipboardData.setData('text/html', `<table>${lines.join('')}</table>`);
}
