import { isHidden as isInvisibleByStyle } from '../from-mail/untouched-parts';
import { styleOf } from '../style';

const HIDDEN = '[style*="display" i]';
const isHidden = (element: Element | undefined): boolean =>
  element !== undefined && /^none/i.test(styleOf(element).get('display') ?? '');

/** Removes cells of hidden columns and rows, and reduces the span of merged cells that are partially visible. */
function removeHiddenCells(table: HTMLTableElement): void {
  const columns = [
    ...table.querySelectorAll<HTMLTableColElement>(':scope > col, :scope > colgroup > col'),
  ].flatMap((column) => Array<Element>(column.span).fill(column));
  const rows = [...table.rows];
  /** Grid positions that are covered by previous cells. */
  const covered = new Set<string>();
  const columnOf = new Map<Element, number>();
  /** Merged cells that start in a hidden row, with the first visible row. */
  const cellsToMove: [HTMLTableCellElement, HTMLTableRowElement][] = [];
  for (const [y, row] of rows.entries()) {
    let x = 0;
    for (const cell of Array.from(row.cells)) {
      while (covered.has(`${x} ${y}`)) x += 1;
      const cellColumns = Array.from({ length: cell.colSpan }, (_, index) => x + index);
      const cellRows = rows.slice(y, y + cell.rowSpan);
      for (const column of cellColumns)
        for (const index of cellRows.keys()) covered.add(`${column} ${y + index}`);
      const visibleColumns = cellColumns.filter((column) => !isHidden(columns[column])).length;
      if (!visibleColumns) cell.remove();
      else if (visibleColumns < cell.colSpan) cell.colSpan = visibleColumns;
      if (cellRows.some(isHidden))
        cell.rowSpan = Math.max(1, cellRows.filter((cellRow) => !isHidden(cellRow)).length);
      columnOf.set(cell, x);
      const firstVisibleRow = cellRows.find((cellRow) => !isHidden(cellRow));
      if (visibleColumns && firstVisibleRow && firstVisibleRow !== row)
        cellsToMove.push([cell, firstVisibleRow]);
      x += cellColumns.length;
    }
  }
  for (const [cell, row] of cellsToMove) {
    const isBehind = (other: Element) => (columnOf.get(other) ?? 0) > (columnOf.get(cell) ?? 0);
    row.insertBefore(cell, Array.from(row.cells).find(isBehind) ?? null);
  }
}

/** Comments of Word and Excel: their markers in the text and the list at the end. */
const COMMENTS = '.MsoCommentReference, .msocomanchor, [style*="mso-element:comment" i]';

/** The picture's width or height in pixels; undefined if it is not set, infinite in units that depend on the page. */
function sizeOf(picture: HTMLImageElement, side: 'width' | 'height'): number | undefined {
  const style = styleOf(picture);
  const sizes = [style.get(side) ?? picture.getAttribute(side), style.get(`max-${side}`)].flatMap((text) => {
    const [, number, unit = ''] = /^\s*(\d*\.?\d+)([a-z%]*)/i.exec(text ?? '') ?? [];
    if (number === undefined) return [];
    return Number(number) === 0 || /^(?:px|pt)?$/i.test(unit) ? Number(number) : Infinity;
  });
  return sizes.length ? Math.min(...sizes) : undefined;
}

/** Pictures up to this width and height are invisible. They tell a stranger's server when a mail is read. */
export const MAX_INVISIBLE_SIZE = 2;

function isInvisible(picture: HTMLImageElement): boolean {
  const sizes = [sizeOf(picture, 'width'), sizeOf(picture, 'height')].filter((size) => size !== undefined);
  return (
    isInvisibleByStyle(picture) ||
    sizes.includes(0) ||
    (sizes.length > 0 && sizes.every((size) => size <= MAX_INVISIBLE_SIZE))
  );
}

/**
 * Removes hidden columns, rows and text as well as comments, which are copied from spreadsheets and documents together
 * with the content around them. Otherwise customers could read internal data such as purchase prices. Also removes invisible
 * pictures.
 */
export function removeHiddenContent(body: HTMLElement): void {
  for (const picture of body.querySelectorAll('img')) if (isInvisible(picture)) picture.remove();
  for (const comment of body.querySelectorAll(COMMENTS)) comment.remove();
  if (!body.querySelector(HIDDEN)) return;
  for (const table of body.querySelectorAll('table')) removeHiddenCells(table);
  for (const element of body.querySelectorAll(HIDDEN)) if (isHidden(element)) element.remove();
}
