interface HtmlCell {
  /** The inner HTML. */
  content: string;
  isHead: boolean;
  colSpan: number | undefined;
  rowSpan: number | undefined;
}
export interface HtmlTable {
  /** The HTML outside of the table, including its caption. */
  others: string;
  rows: HtmlCell[][];
}

const CELL = /<t[dh][\s>]/i;
const TABLE_TAG = /<\/?table\b[^>]*>/gi;
const MAX_SPAN = 100;
const limitSpan = (count: number) => (count > 1 ? Math.min(count, MAX_SPAN) : undefined);

/**
 * Reads a table written as HTML, which assistants use for merged cells. `DOMParser` runs no scripts and loads nothing.
 */
export function readHtmlTable(html: string): HtmlTable | null {
  if (!CELL.test(html)) return null;
  const page = new DOMParser().parseFromString(
    `<table>${html.replaceAll(TABLE_TAG, '')}</table>`,
    'text/html',
  );
  const table = page.querySelector('table');
  if (!table) return null;
  const rows = Array.from(table.rows, (row) =>
    Array.from(row.cells, (cell) => ({
      content: cell.innerHTML.trim(),
      isHead: cell.tagName === 'TH',
      colSpan: limitSpan(cell.colSpan),
      rowSpan: limitSpan(cell.rowSpan),
    })),
  );
  // The caption is preserved, as it may contain the unit.
  table.replaceWith(...(table.caption?.childNodes ?? []));
  return { others: page.body.innerHTML.trim(), rows };
}

/** Converts rows to a grid without merged cells; null marks positions covered by a merged cell. */
export function toGrid(rows: readonly HtmlCell[][]): (HtmlCell | null)[][] {
  const grid: (HtmlCell | null)[][] = rows.map(() => []);
  for (const [top, cells] of rows.entries()) {
    let left = 0;
    for (const cell of cells) {
      while (grid[top]?.[left] !== undefined) left += 1;
      for (const row of grid.slice(top, top + (cell.rowSpan ?? 1)))
        for (let index = left; index < left + (cell.colSpan ?? 1); index += 1) row[index] = null;
      grid[top]![left] = cell;
    }
  }
  return grid;
}
