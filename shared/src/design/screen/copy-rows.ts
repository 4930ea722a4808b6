import type { ClipboardEvent } from 'react';
import { escapeHtml } from '@/design/mail-html/sanitize/escape-html';
import { asText } from '@/design/values/spreadsheet';

/** What of a cell is selected. */
export function selectedPart(cell: Element, selection: Range): DocumentFragment {
  const part = document.createRange();
  part.selectNodeContents(cell);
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

/** Part of one row comes without the cells beside it; of several rows, the columns stay below each other. */
export const selectedCells = (row: Element, rows: readonly Element[], selection: Range): Element[] =>
  [...row.children].filter((cell) => rows.length > 1 || selection.intersectsNode(cell));

/** Buttons that only open the rest of a text are no part of it. */
function selectedText(cell: Element, selection: Range): string {
  const content = selectedPart(cell, selection);
  for (const toggle of content.querySelectorAll('[data-toggle]')) toggle.remove();
  return (content.textContent ?? '').replaceAll(/\s+/g, ' ').trim();
}

/** Selected rows are copied as rows and columns; else a spreadsheet gets each cell in a line of its own. */
export function copyRows(event: ClipboardEvent): void {
  const selected = getSelection();
  if (event.defaultPrevented || !selected?.rangeCount) return;
  const range = selected.getRangeAt(0);
  const rows = [...document.querySelectorAll('[role="table"] > [role="row"]')]
    .filter((row) => range.intersectsNode(row))
    .map((row, _, all) => selectedCells(row, all, range).map((cell) => selectedText(cell, range)))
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
