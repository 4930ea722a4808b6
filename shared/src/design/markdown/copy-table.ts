import type { ClipboardEvent } from 'react';
import { selectedCells, selectedPart } from '@/design/screen/copy-rows';
import { asText } from '@/design/values/spreadsheet';

/** Cells selected by hand that a spreadsheet would change: what browsers copy by themselves has no mark for them. */
export function copyTable(event: ClipboardEvent<HTMLElement>): void {
  const selected = getSelection();
  const range = selected?.rangeCount ? selected.getRangeAt(0) : null;
  // Where other text is selected too, the table is only a part of it.
  if (!range || !event.currentTarget.contains(range.commonAncestorContainer)) return;
  const rows = [...event.currentTarget.querySelectorAll('tr')]
    .filter((row) => range.intersectsNode(row))
    .map((row, _, all) =>
      selectedCells(row, all, range).map((cell) => {
        const box = document.createElement('td');
        box.append(selectedPart(cell, range));
        // The second form of a formula, for screen readers.
        for (const twin of box.querySelectorAll('.katex-mathml')) twin.remove();
        const text = box.textContent.trim();
        return { text, html: `<td${asText(text)}>${box.innerHTML}</td>`, isChanged: asText(text) !== '' };
      }),
    );
  const cells = rows.flat().filter(({ text }) => text);
  if (cells.length < 2 || !cells.some(({ isChanged }) => isChanged)) return;
  const lines = rows.map((row) => row.map(({ html }) => html).join(''));
  event.preventDefault();
  event.clipboardData.setData('text/plain', String(selected));
  event.clipboardData.setData(
    'text/html',
    `<table border="1" cellspacing="0" cellpadding="6"><tr>${lines.join('</tr><tr>')}</tr></table>`,
  );
}
