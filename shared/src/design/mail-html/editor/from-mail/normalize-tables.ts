import { addStyle, styleOf } from '../style';
import { renameElement } from '../dom';

const INHERITED = ['align', 'valign', 'bgcolor', 'style'];

/** Copies the formatting of a table section to its rows. */
function copyFormattingToRows(section: HTMLTableSectionElement): void {
  for (const name of INHERITED) {
    const value = section.getAttribute(name);
    if (!value) continue;
    for (const row of section.rows)
      if (name === 'style') addStyle(row, value);
      else if (!row.hasAttribute(name)) row.setAttribute(name, value);
  }
}

function moveCaptionAbove(table: HTMLTableElement): void {
  if (!table.caption) return;
  const caption = renameElement(table.caption, 'div');
  const width = styleOf(table).get('width') ?? table.getAttribute('width');
  // As wide as the table, above which it is centred.
  if (width) addStyle(caption, `width:${/^\d+$/.test(width) ? `${width}px` : width}`);
  if (!styleOf(caption).has('text-align')) addStyle(caption, 'text-align:center');
  table.before(caption);
}

const columnsOf = (table: HTMLTableElement): Record<string, string>[] =>
  [...table.querySelectorAll(':scope > col, :scope > colgroup > col')].map((column) =>
    Object.fromEntries(
      ['span', 'width', 'style'].flatMap((name) => {
        const value = column.getAttribute(name);
        return value ? [[name, value]] : [];
      }),
    ),
  );

/** Reduces tables to rows; column definitions are stored in a data attribute. */
export function normalizeTables(body: HTMLElement): void {
  for (const table of body.querySelectorAll('table')) {
    moveCaptionAbove(table);
    const columns = columnsOf(table);
    if (columns.length) table.dataset['columns'] = JSON.stringify(columns);
    // `rows` returns the header rows first and the footer rows last, independent of the source order.
    const rows = [...table.rows];
    for (const section of [table.tHead, ...table.tBodies, table.tFoot])
      if (section) copyFormattingToRows(section);
    table.replaceChildren(...rows);
    // An empty table still separates the text before it from the text after it.
    if (!rows.some((row) => row.cells.length)) table.replaceWith(body.ownerDocument.createElement('div'));
  }
}
