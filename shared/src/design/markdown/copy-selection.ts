import type { ClipboardEvent } from 'react';
import { selectedPart, selectedRows } from '@/design/screen/copy-rows';
import { spreadsheetTextStyle, TEXT_STYLE } from '@/design/values/spreadsheet';

const SPANS = ['colspan', 'rowspan'];

const readCell = (cell: Element, selection: Range) => ({
  content: selectedPart(cell, selection),
  spans: SPANS.map((name) => (cell.hasAttribute(name) ? ` ${name}="${cell.getAttribute(name)}"` : '')).join(
    '',
  ),
});

/** Cells selected by hand that a spreadsheet would change: what browsers copy by themselves has no mark for them. */
export function copyTable(event: ClipboardEvent): void {
  const rows = selectedRows(event.currentTarget, 'tr', readCell).map((cells) =>
    cells.map(({ content, spans }) => {
      const box = document.createElement('td');
      box.append(content);
      const text = box.textContent.trim();
      const mark = spreadsheetTextStyle(text);
      return { text, html: `<td${spans}${mark}>${box.innerHTML}</td>`, isChanged: mark !== '' };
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

const MEANT = new Set(['href', 'src', 'alt', 'start', ...SPANS]);

/** Of the client itself, as on the card of a result. */
const ICON = 'svg[aria-hidden=true], img[src^="/"]';

/** The client's own look means nothing elsewhere. */
function dropLook(box: HTMLElement): void {
  for (const extra of box.querySelectorAll(`button, ${ICON}`)) extra.remove();
  // The texts of a card stand apart by its look alone.
  for (const text of box.querySelectorAll('div[role=button] span')) text.append(' ');
  // A long table is drawn in pieces.
  for (const whole of box.querySelectorAll('[role=table]')) {
    const [first, ...others] = whole.querySelectorAll('table');
    for (const other of others) {
      first?.append(...other.querySelectorAll('tbody'));
      other.remove();
    }
  }
  for (const tick of box.querySelectorAll('input')) tick.replaceWith(tick.checked ? '☑ ' : '☐ ');
  for (const part of box.querySelectorAll('*'))
    for (const name of part.getAttributeNames()) if (!MEANT.has(name)) part.removeAttribute(name);
  for (const span of box.querySelectorAll('span')) span.replaceWith(...span.childNodes);
  for (const table of box.querySelectorAll('table')) table.setAttribute('border', '1');
}

/** The lines of a text are ends of lines in it, which other programs read as blanks. */
function withBreaks(box: HTMLElement): void {
  const texts = document.createTreeWalker(box, NodeFilter.SHOW_TEXT);
  const found: Text[] = [];
  while (texts.nextNode()) found.push(texts.currentNode as Text);
  for (const text of found) {
    const lines = text.data.split('\n');
    if (lines.length > 1 && !text.parentElement?.closest('pre'))
      text.replaceWith(...lines.flatMap((line, at) => (at ? [document.createElement('br'), line] : [line])));
  }
}

/**
 * What is selected by hand goes into a mail as its writer would format it: a browser takes the client's colours,
 * letters and sizes along. Code, formulas and pictures need theirs. Cells that a spreadsheet would change get their
 * mark here too.
 */
export function copySelected(event: ClipboardEvent): void {
  const selected = getSelection();
  // Without a selection the clipboard keeps what it has.
  const selection = selected && !selected.isCollapsed ? selected.getRangeAt(0) : null;
  const around = selection?.commonAncestorContainer;
  if (event.defaultPrevented || !selection || !around || !event.currentTarget.contains(around)) return;
  const element = around instanceof Element ? around : around.parentElement;
  if (element?.closest('table, pre, .katex')) return;
  const box = document.createElement('div');
  box.append(selection.cloneContents());
  const isDrawn = box.querySelector(`:is(pre, .katex, img, svg):not(${ICON})`) !== null;
  dropLook(box);
  const changed = [...box.querySelectorAll('td, th')].filter((cell) =>
    spreadsheetTextStyle(cell.textContent.trim()),
  );
  if (isDrawn && !changed.length) return;
  for (const cell of changed) cell.setAttribute('style', TEXT_STYLE);
  withBreaks(box);
  const list = box.querySelector(':scope > li') && element?.closest('ul, ol');
  const html = list ? `<${list.localName}>${box.innerHTML}</${list.localName}>` : box.innerHTML;
  event.preventDefault();
  event.clipboardData.setData('text/plain', String(selected));
  event.clipboardData.setData('text/html', html);
}
