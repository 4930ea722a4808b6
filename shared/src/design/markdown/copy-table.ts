import type { ClipboardEvent } from 'react';
import { selectedPart, selectedRows } from '@/design/screen/copy-rows';
import { asText } from '@/design/values/spreadsheet';

/** Cells selected by hand that a spreadsheet would change: what browsers copy by themselves has no mark for them. */
export function copyTable(event: ClipboardEvent): void {
  const rows = selectedRows(event.currentTarget, 'tr', selectedPart).map((cells) =>
    cells.map((content) => {
      const box = document.createElement('td');
      box.append(content);
      // The second form of a formula, for screen readers.
      for (const twin of box.querySelectorAll('.katex-mathml')) twin.remove();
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
