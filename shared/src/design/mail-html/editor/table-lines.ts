import { takeLook } from './kept-looks';

const BLOCKS = 'p,div,h1,h2,h3,h4,h5,h6,ul,ol,pre,blockquote,img,hr,table';
/** Wide enough to tell two prices apart; the line may break at its end. */
export const GAP = '\u00A0\u00A0\u00A0 ';
const ROW_GAP = '&nbsp;&nbsp;&nbsp; ';

/** What of a cell can stand in one line with its neighbours: its texts, or those of its only paragraph. */
function lineIn(cell: HTMLElement): HTMLElement | undefined {
  const [block, ...more] = cell.querySelectorAll<HTMLElement>(BLOCKS);
  if (!block) return cell;
  const isAll = more.length === 0 && block.textContent.trim() === cell.textContent.trim();
  return isAll && block.matches('p,div') ? block : undefined;
}

function rowBlocks(row: HTMLTableRowElement): Element[] {
  const cells = [...row.cells].filter((cell) => cell.textContent.trim() || cell.querySelector('img'));
  const lines = cells.flatMap((cell) => lineIn(cell) ?? []);
  const contents = lines.length < cells.length ? cells.map((cell) => cell.innerHTML) : undefined;
  const line = lines.map((text) => text.innerHTML.trim()).join(GAP);
  return (contents ?? (line ? [line] : [])).map((content, index) => {
    const block = row.ownerDocument.createElement(contents ? 'div' : 'p');
    block.innerHTML = content;
    takeLook(block, contents ? cells[index] : lines[0]);
    return block;
  });
}

const isRow = (block: Element) => block.localName === 'p' && block.innerHTML.includes(ROW_GAP);
/** Rows with several texts stand right below each other, as those of a price list do. */
function joinRows(blocks: Element[]): Element[] {
  return blocks.reduce<Element[]>((joined, block) => {
    const last = joined.at(-1);
    if (last && isRow(last) && isRow(block)) last.innerHTML += `<br>${block.innerHTML}`;
    else joined.push(block);
    return joined;
  }, []);
}

/** Each row becomes a line, except in tables that are kept. The engine would join the texts of all cells. */
export function tablesAsLines(html: string, isKept?: (table: HTMLTableElement) => boolean): string {
  if (!/<table\b/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const tables = [...body.querySelectorAll('table')].filter((table) => !isKept?.(table));
  // Tables inside others first.
  for (const table of tables.toReversed())
    table.replaceWith(...(table.caption?.childNodes ?? []), ...joinRows([...table.rows].flatMap(rowBlocks)));
  return body.innerHTML;
}
