import type { ClipboardEvent } from 'react';
import { selectedPart, selectedRows } from '@/design/screen/copy-rows';
import { spreadsheetFormat, spreadsheetStyle } from '@/design/values/spreadsheet';

const SPANS = ['colspan', 'rowspan'];

const readCell = (cell: Element, selection: Range) => ({
  content: selectedPart(cell, selection),
  spans: SPANS.map((name) => (cell.hasAttribute(name) ? ` ${name}="${cell.getAttribute(name)}"` : '')).join(
    '',
  ),
});

/** Copies selected cells with a style that prevents spreadsheets from converting them; the default copy lacks it. */
export function copyTable(event: ClipboardEvent): void {
  const rows = selectedRows(event.currentTarget, 'tr', readCell).map((cells) =>
    cells.map(({ content, spans }) => {
      const box = document.createElement('td');
      box.append(content);
      const text = box.textContent.trim();
      const mark = spreadsheetStyle(text);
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

const PRESERVED_ATTRIBUTES = new Set(['href', 'src', 'alt', 'start', ...SPANS]);

/** Icons of the client, for example on result cards. */
const ICON = 'svg[aria-hidden=true], img[src^="/"]';

/** Removes everything that is specific to this client: buttons, icons, classes and styles. */
function removeClientMarkup(box: HTMLElement): void {
  for (const extra of box.querySelectorAll(`button, ${ICON}`)) extra.remove();
  // The texts of a card are separated only by CSS.
  for (const text of box.querySelectorAll('div[role=button] span')) text.append(' ');
  // Joins the pieces of a long table.
  for (const whole of box.querySelectorAll('[role=table]')) {
    const [first, ...others] = whole.querySelectorAll('table');
    for (const other of others) {
      first?.append(...other.querySelectorAll('tbody'));
      other.remove();
    }
  }
  for (const tick of box.querySelectorAll('input')) tick.replaceWith(tick.checked ? '☑ ' : '☐ ');
  for (const part of box.querySelectorAll('*'))
    for (const name of part.getAttributeNames())
      if (!PRESERVED_ATTRIBUTES.has(name)) part.removeAttribute(name);
  for (const span of box.querySelectorAll('span')) span.replaceWith(...span.childNodes);
  for (const table of box.querySelectorAll('table')) table.setAttribute('border', '1');
}

/** Replaces line breaks by `<br>`, as other programs treat them as spaces. */
function insertBreaks(box: HTMLElement): void {
  const texts = document.createTreeWalker(box, NodeFilter.SHOW_TEXT);
  const found: Text[] = [];
  while (texts.nextNode()) found.push(texts.currentNode as Text);
  for (const text of found) {
    const lines = text.data.split('\n');
    if (lines.length > 1 && !text.parentElement?.closest('pre'))
      text.replaceWith(
        ...lines.flatMap((line, index) => (index ? [document.createElement('br'), line] : [line])),
      );
  }
}

/**
 * Copies selected text with plain formatting; the default copy would include the client's colours, fonts and sizes.
 * Code, formulas and images need their styles and use the default copy. Table cells are protected from conversion by
 * spreadsheets.
 */
export function copySelected(event: ClipboardEvent): void {
  const selected = getSelection();
  // Without a selection the clipboard must not change.
  const selection = selected && !selected.isCollapsed ? selected.getRangeAt(0) : null;
  const around = selection?.commonAncestorContainer;
  if (event.defaultPrevented || !selection || !around || !event.currentTarget.contains(around)) return;
  const element = around instanceof Element ? around : around.parentElement;
  if (element?.closest('table, pre, .katex')) return;
  const box = document.createElement('div');
  box.append(selection.cloneContents());
  const needsStyles = box.querySelector(`:is(pre, .katex, img, svg):not(${ICON})`) !== null;
  removeClientMarkup(box);
  const convertedCells = [...box.querySelectorAll('td, th')].filter((cell) =>
    spreadsheetFormat(cell.textContent.trim()),
  );
  if (needsStyles && !convertedCells.length) return;
  for (const cell of convertedCells) cell.setAttribute('style', spreadsheetFormat(cell.textContent.trim()));
  insertBreaks(box);
  const list = box.querySelector(':scope > li') && element?.closest('ul, ol');
  const html = list ? `<${list.localName}>${box.innerHTML}</${list.localName}>` : box.innerHTML;
  event.preventDefault();
  event.clipboardData.setData('text/plain', String(selected));
  event.clipboardData.setData('text/html', html);
}
