import { styleOf } from '../style';

const HIDDEN = '[style*="display" i]';
const isHidden = (element: Element | undefined): boolean =>
  element !== undefined && /^none/i.test(styleOf(element).get('display') ?? '');

/** Takes out the cells of hidden columns, which may be told by the column alone, and keeps what is seen of merged ones. */
function dropColumns(table: HTMLTableElement): void {
  const columns = [
    ...table.querySelectorAll<HTMLTableColElement>(':scope > col, :scope > colgroup > col'),
  ].flatMap((column) => Array<Element>(column.span).fill(column));
  const rows = [...table.rows];
  /** Places that a cell further up or to the left reaches into. */
  const taken = new Set<string>();
  const columnOf = new Map<Element, number>();
  /** Cells that begin in a hidden row and reach into one that is seen. */
  const lower: [HTMLTableCellElement, HTMLTableRowElement][] = [];
  for (const [y, row] of rows.entries()) {
    let x = 0;
    for (const cell of Array.from(row.cells)) {
      while (taken.has(`${x} ${y}`)) x += 1;
      const across = Array.from({ length: cell.colSpan }, (_, at) => x + at);
      const down = rows.slice(y, y + cell.rowSpan);
      for (const place of across) for (const at of down.keys()) taken.add(`${place} ${y + at}`);
      const shown = across.filter((place) => !isHidden(columns[place])).length;
      if (!shown) cell.remove();
      else if (shown < cell.colSpan) cell.colSpan = shown;
      if (down.some(isHidden)) cell.rowSpan = Math.max(1, down.filter((one) => !isHidden(one)).length);
      columnOf.set(cell, x);
      const seen = down.find((one) => !isHidden(one));
      if (shown && seen && seen !== row) lower.push([cell, seen]);
      x += across.length;
    }
  }
  for (const [cell, row] of lower) {
    const isBehind = (other: Element) => (columnOf.get(other) ?? 0) > (columnOf.get(cell) ?? 0);
    row.insertBefore(cell, Array.from(row.cells).find(isBehind) ?? null);
  }
}

/** Remarks that a text or cell has in Word and Excel: the sign behind the words, and all of them at the end. */
const COMMENTS = '.MsoCommentReference, .msocomanchor, [style*="mso-element:comment" i]';

/**
 * Columns, rows and words that are hidden in a spreadsheet or text come along when what is around them is copied, and so do
 * remarks for colleagues: in a mail, a customer could read the purchase prices.
 */
export function withoutHidden(body: HTMLElement): void {
  for (const comment of body.querySelectorAll(COMMENTS)) comment.remove();
  if (!body.querySelector(HIDDEN)) return;
  for (const table of body.querySelectorAll('table')) dropColumns(table);
  for (const element of body.querySelectorAll(HIDDEN)) if (isHidden(element)) element.remove();
}
