const LONGEST_CELL = 300;

const hasText = (cell: Element): boolean => Boolean(cell.textContent.trim() || cell.querySelector('img'));

/** Rows with columns, as in a price list. Tables that only arrange a mail hold others, or whole paragraphs. */
export function isKept(table: HTMLTableElement): boolean {
  const rows = [...table.rows].map((row) => [...row.cells].filter(hasText));
  return (
    rows.filter((cells) => cells.length > 1).length > 1 &&
    // Pictures that are not uploaded yet need a place of their own for that.
    !table.querySelector('table, img[src^="data:" i]') &&
    rows.flat().every((cell) => cell.textContent.trim().length <= LONGEST_CELL)
  );
}

export const readTable = (html: string): HTMLTableElement | null =>
  new DOMParser().parseFromString(html, 'text/html').querySelector('table');
export const cellsOf = (root: ParentNode | null | undefined): HTMLElement[] =>
  Array.from(root?.querySelectorAll<HTMLElement>('td, th') ?? []);

/** The table with another content in one of its cells. */
export function withCell(html: string, index: number, content: string): string {
  const table = readTable(html);
  const cell = cellsOf(table)[index];
  if (cell) cell.innerHTML = content;
  return table?.outerHTML ?? html;
}

/** The table without the contents of its cells. */
export function frameOf(html: string): string {
  const table = readTable(html);
  for (const cell of cellsOf(table)) cell.replaceChildren();
  return table?.outerHTML ?? '';
}

/** Changes a text whose tables stay as they are; meanwhile a rule stands for each. */
export function aroundTables(html: string, change: (html: string) => string): string {
  const tables: string[] = [];
  const rest = html.replace(
    /<table\b[\s\S]*?<\/table>/gi,
    (table) => `<hr class="kept-table-${tables.push(table) - 1}">`,
  );
  return change(rest).replace(
    /<hr class="kept-table-(\d+)">/g,
    (_, index: string) => tables[Number(index)] ?? '',
  );
}

const styleOf = (element: Element): string => element.getAttribute('style') ?? '';
const isDrawn = (element: Element): boolean =>
  /border[^:;]*:[^;]*\b(?:solid|dashed|dotted|double)\b/i.test(styleOf(element));
/** As text: written by the browser, colours would take a form that older Outlooks do not draw. */
const addStyle = (element: Element, style: string): void =>
  element.setAttribute('style', `${styleOf(element).replace(/;?\s*$/, ';')}${style}`.replace(/^;/, ''));

/**
 * Spreadsheets and web pages draw their tables by style sheets, which do not come along: without lines and distances of
 * their own, cells would stand close together in the mail.
 */
export function drawTables(html: string): string {
  if (!/<table\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  // Their addresses lead to places on this computer or in another mail.
  for (const picture of body.querySelectorAll(
    'table img:is([src^="file:" i], [src^="blob:" i], [src^="cid:" i])',
  ))
    picture.remove();
  for (const paragraph of body.querySelectorAll<HTMLElement>('table p'))
    if (!paragraph.style.margin) addStyle(paragraph, 'margin:0;');
  for (const table of body.querySelectorAll('table')) {
    const cells = [...table.querySelectorAll('td, th')];
    if (Number(table.getAttribute('border')) > 0 || [table, ...cells].some(isDrawn)) continue;
    addStyle(table, 'border-collapse:collapse;');
    for (const cell of cells) addStyle(cell, 'border:1px solid #bfbfbf;padding:4px 8px;');
  }
  return body.innerHTML;
}
