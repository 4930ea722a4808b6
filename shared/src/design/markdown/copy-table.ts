import type { ClipboardEvent } from 'react';
import { selectedPart, selectedRows } from '@/design/screen/copy-rows';
import { asText, TEXT_STYLE } from '@/design/values/spreadsheet';

/** Cells selected by hand that a spreadsheet would change: what browsers copy by themselves has no mark for them. */
export function copyTable(event: ClipboardEvent): void {
  const rows = selectedRows(event.currentTarget, 'tr', selectedPart).map((cells) =>
    cells.map((content) => {
      const box = document.createElement('td');
      box.append(content);
      const text = box.textContent.trim();
      const mark = asText(text);
      return { text, html: `<td${mark}>${box.innerHTML}</td>`, isChanged: mark !== '' };
    }),
  );
  const cells = rows.flat().filter(({ text }) => text);
  if (cells.length < 2 || !cells.some(({ isChanged }) => isChanged)) return;
  const lines = rows.map((row) => row.map(({ html }) => html).join(''));
  event.preventDefault();
  event.clipboardData.setData('text/plain', String(getSelection()));
  event.clipboardData.setData(
    'text/html',
    `<table border="1" cellspacing="0" cellpadding="6"><tr>${lines.join('</tr><tr>')}</tr></table>`,
  );
}

const MEANT = new Set(['href', 'src', 'alt', 'start']);

/** A text selected together with a table, whose cells need their mark as well. Without such cells the browser copies it. */
export function copyTextWithTable(event: ClipboardEvent): void {
  const selected = getSelection();
  const selection = selected?.rangeCount ? selected.getRangeAt(0) : null;
  if (
    event.defaultPrevented ||
    !selection ||
    !event.currentTarget.contains(selection.commonAncestorContainer)
  )
    return;
  const box = document.createElement('div');
  box.append(selection.cloneContents());
  for (const extra of box.querySelectorAll('button')) extra.remove();
  // The client's own look means nothing elsewhere.
  for (const element of box.querySelectorAll('*'))
    for (const name of element.getAttributeNames()) if (!MEANT.has(name)) element.removeAttribute(name);
  for (const table of box.querySelectorAll('table')) table.setAttribute('border', '1');
  const changed = [...box.querySelectorAll('td, th')].filter((cell) => asText(cell.textContent.trim()));
  if (!changed.length) return;
  for (const cell of changed) cell.setAttribute('style', TEXT_STYLE);
  event.preventDefault();
  event.clipboardData.setData('text/plain', String(selected));
  event.clipboardData.setData('text/html', box.innerHTML);
}
