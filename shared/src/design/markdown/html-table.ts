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
  table.remove();
  return { others: page.body.innerHTML.trim(), rows };
}
