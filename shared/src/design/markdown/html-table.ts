interface HtmlCell {
  /** Text with the tags that stand in it. */
  content: string;
  isHead: boolean;
  colSpan: number | undefined;
  rowSpan: number | undefined;
}
export interface HtmlTable {
  /** What stands around the table. */
  others: string;
  rows: HtmlCell[][];
}

const CELL = /<t[dh][\s>]/i;
const AROUND = /<\/?table\b[^>]*>/gi;
const MOST_SPANNED = 100;
const span = (count: number) => (count > 1 ? Math.min(count, MOST_SPANNED) : undefined);

/**
 * A table that the assistant wrote as HTML, which it does where cells go over several rows. Its text alone would run together:
 * "100" and "5.20" became "1005.20". Nothing of a parsed page is run or fetched.
 */
export function readHtmlTable(html: string): HtmlTable | null {
  if (!CELL.test(html)) return null;
  const page = new DOMParser().parseFromString(`<table>${html.replaceAll(AROUND, '')}</table>`, 'text/html');
  const table = page.querySelector('table');
  if (!table) return null;
  const rows = Array.from(table.rows, (row) =>
    Array.from(row.cells, (cell) => ({
      content: cell.innerHTML.trim(),
      isHead: cell.tagName === 'TH',
      colSpan: span(cell.colSpan),
      rowSpan: span(cell.rowSpan),
    })),
  );
  // Its unit may stand there.
  table.replaceWith(...(table.caption?.childNodes ?? []));
  return { others: page.body.innerHTML.trim(), rows };
}

/** All cells at their columns, for tables without merged cells; null where a merged one goes on. */
export function toGrid(rows: readonly HtmlCell[][]): (HtmlCell | null)[][] {
  const grid: (HtmlCell | null)[][] = rows.map(() => []);
  for (const [top, cells] of rows.entries()) {
    let left = 0;
    for (const cell of cells) {
      while (grid[top]?.[left] !== undefined) left += 1;
      for (const row of grid.slice(top, top + (cell.rowSpan ?? 1)))
        for (let at = left; at < left + (cell.colSpan ?? 1); at += 1) row[at] = null;
      grid[top]![left] = cell;
    }
  }
  return grid;
}
