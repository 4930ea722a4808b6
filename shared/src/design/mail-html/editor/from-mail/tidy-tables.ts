import { addStyle, styleOf } from '../style';
import { renamed } from '../dom';

const INHERITED = ['align', 'valign', 'bgcolor', 'style'];

/** What its author gave a section of rows holds for each of them. */
function giveToRows(section: HTMLTableSectionElement): void {
  for (const name of INHERITED) {
    const value = section.getAttribute(name);
    if (!value) continue;
    for (const row of section.rows)
      if (name === 'style') addStyle(row, value);
      else if (!row.hasAttribute(name)) row.setAttribute(name, value);
  }
}

/** A caption stands above its table. */
function moveCaptionAbove(table: HTMLTableElement): void {
  if (!table.caption) return;
  const caption = renamed(table.caption, 'div');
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

/** Tables consist of rows; their columns are noted on them. */
export function tidyTables(body: HTMLElement): void {
  for (const table of body.querySelectorAll('table')) {
    moveCaptionAbove(table);
    const columns = columnsOf(table);
    if (columns.length) table.dataset['columns'] = JSON.stringify(columns);
    // `rows` has those of the head first and those of the foot last, wherever they are written.
    const rows = [...table.rows];
    for (const section of [table.tHead, ...table.tBodies, table.tFoot]) if (section) giveToRows(section);
    table.replaceChildren(...rows);
    // What stands before it and after it does so in lines of their own.
    if (!rows.some((row) => row.cells.length)) table.replaceWith(body.ownerDocument.createElement('div'));
  }
}
