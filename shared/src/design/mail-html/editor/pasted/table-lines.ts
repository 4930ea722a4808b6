import { isBlank } from '../dom';

const BLOCKS = 'p,div,h1,h2,h3,h4,h5,h6,ul,ol,pre,blockquote,img,hr,table';
const LONGEST_CELL = 300;
/** Wide enough to tell two prices apart; the line may break at its end. */
export const GAP = '\u00A0\u00A0\u00A0 ';

const hasContent = (cell: Element): boolean =>
  Boolean(cell.textContent.trim()) || cell.querySelector('img') !== null;

/** Rows with columns, as in a price list. Tables that only arrange a page hold others, or whole paragraphs. */
function hasColumns(table: HTMLTableElement): boolean {
  const rows = [...table.rows].map((row) => [...row.cells].filter(hasContent));
  return (
    rows.filter((cells) => cells.length > 1).length > 1 &&
    !table.querySelector('table') &&
    rows.flat().every((cell) => cell.textContent.trim().length <= LONGEST_CELL)
  );
}

/** What of a cell can stand in one line with its neighbours: its texts, or those of its only paragraph. */
function lineIn(cell: HTMLElement): HTMLElement | undefined {
  const [block, ...more] = cell.querySelectorAll<HTMLElement>(BLOCKS);
  if (!block) return cell;
  const isAll = more.length === 0 && block.textContent.trim() === cell.textContent.trim();
  return isAll && block.matches('p,div') ? block : undefined;
}

function wordsOf(line: HTMLElement): ChildNode[] {
  const nodes = [...line.childNodes];
  while (nodes[0] && isBlank(nodes[0].textContent) && nodes[0] instanceof Text) nodes.shift();
  while (nodes.at(-1) instanceof Text && isBlank(nodes.at(-1)?.textContent ?? '')) nodes.pop();
  const [first, last] = [nodes[0], nodes.at(-1)];
  if (first instanceof Text) first.data = first.data.trimStart();
  if (last instanceof Text) last.data = last.data.trimEnd();
  return nodes;
}

/** The line or the blocks of a row, and whether the line has several texts. */
function readRow(row: HTMLTableRowElement): { blocks: HTMLElement[]; isLine: boolean } {
  const create = (name: string, content: (Node | string)[]) => {
    const block = row.ownerDocument.createElement(name);
    block.append(...content);
    return block;
  };
  const cells = [...row.cells].filter(hasContent);
  const lines = cells.flatMap((cell) => lineIn(cell) ?? []);
  if (lines.length < cells.length)
    return { blocks: cells.map((cell) => create('div', [...cell.childNodes])), isLine: false };
  const texts = lines.flatMap((line, index) => [...(index ? [GAP] : []), ...wordsOf(line)]);
  return { blocks: texts.length ? [create('p', texts)] : [], isLine: lines.length > 1 };
}

function asLines(table: HTMLTableElement): void {
  const blocks: HTMLElement[] = [];
  /** Rows with several texts stand right below each other, as those of a price list do. */
  let open: HTMLElement | undefined;
  for (const row of [...table.rows].map(readRow)) {
    const [line] = row.blocks;
    if (!line) continue;
    if (open && row.isLine) open.append(line.ownerDocument.createElement('br'), ...line.childNodes);
    else {
      blocks.push(...row.blocks);
      open = row.isLine ? line : undefined;
    }
  }
  table.replaceWith(...(table.caption?.childNodes ?? []), ...blocks);
}

/** Each row becomes a line; the engine would join the texts of all cells. Tables within others come first. */
export function tablesAsLines(body: HTMLElement): void {
  for (const table of [...body.querySelectorAll('table')].toReversed()) asLines(table);
}
/** The same for tables that only arranged a page. */
export function layoutsAsLines(body: HTMLElement): void {
  for (const table of [...body.querySelectorAll('table')].toReversed())
    if (!hasColumns(table)) asLines(table);
}
