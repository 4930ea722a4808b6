import { isBlank } from '../dom';

const BLOCKS = 'p,div,h1,h2,h3,h4,h5,h6,ul,ol,pre,blockquote,img,hr,table';
const MAX_CELL_LENGTH = 300;

/** Separates the texts of two cells; the line can wrap at its end. */
export const GAP = '\u00A0\u00A0\u00A0 ';

const hasContent = (cell: Element): boolean =>
  Boolean(cell.textContent.trim()) || cell.querySelector('img') !== null;

/** Whether a table contains data, such as a price list. Layout tables contain other tables or whole paragraphs. */
function isDataTable(table: HTMLTableElement): boolean {
  const rows = [...table.rows].map((row) => [...row.cells].filter(hasContent));
  return (
    rows.filter((cells) => cells.length > 1).length > 1 &&
    !table.querySelector('table') &&
    rows.flat().every((cell) => cell.textContent.trim().length <= MAX_CELL_LENGTH)
  );
}

/** The element with the text of a cell if it fits on one line with other cells: the cell or its only paragraph. */
function findSingleLine(cell: HTMLElement): HTMLElement | undefined {
  const [block, ...more] = cell.querySelectorAll<HTMLElement>(BLOCKS);
  if (!block) return cell;
  const isAll = more.length === 0 && block.textContent.trim() === cell.textContent.trim();
  return isAll && block.matches('p,div') ? block : undefined;
}

function trimNodes(line: HTMLElement): ChildNode[] {
  const nodes = [...line.childNodes];
  while (nodes[0] && isBlank(nodes[0].textContent) && nodes[0] instanceof Text) nodes.shift();
  while (nodes.at(-1) instanceof Text && isBlank(nodes.at(-1)?.textContent ?? '')) nodes.pop();
  const [first, last] = [nodes[0], nodes.at(-1)];
  if (first instanceof Text) first.data = first.data.trimStart();
  if (last instanceof Text) last.data = last.data.trimEnd();
  return nodes;
}

/**
 * Converts a row to one line, or to a block for each cell. `isLine` is true for a line with the text of several cells.
 */
function readRow(row: HTMLTableRowElement): { blocks: HTMLElement[]; isLine: boolean } {
  const create = (name: string, content: (Node | string)[]) => {
    const block = row.ownerDocument.createElement(name);
    block.append(...content);
    return block;
  };
  const cells = [...row.cells].filter(hasContent);
  const lines = cells.flatMap((cell) => findSingleLine(cell) ?? []);
  if (lines.length < cells.length)
    return { blocks: cells.map((cell) => create('div', [...cell.childNodes])), isLine: false };
  const texts = lines.flatMap((line, index) => [...(index ? [GAP] : []), ...trimNodes(line)]);
  return { blocks: texts.length ? [create('p', texts)] : [], isLine: lines.length > 1 };
}

function flattenTable(table: HTMLTableElement): void {
  const blocks: HTMLElement[] = [];
  /** The paragraph to which further lines are added; consecutive lines form one paragraph. */
  let paragraph: HTMLElement | undefined;
  for (const row of [...table.rows].map(readRow)) {
    const [line] = row.blocks;
    if (!line) continue;
    if (paragraph && row.isLine) paragraph.append(line.ownerDocument.createElement('br'), ...line.childNodes);
    else {
      blocks.push(...row.blocks);
      paragraph = row.isLine ? line : undefined;
    }
  }
  table.replaceWith(...(table.caption?.childNodes ?? []), ...blocks);
}

/** Converts each table row to a line; the engine would join the text of all cells. Starts with the inner tables. */
export function flattenTables(body: HTMLElement): void {
  for (const table of [...body.querySelectorAll('table')].toReversed()) flattenTable(table);
}
/** Does the same for layout tables only. */
export function flattenLayoutTables(body: HTMLElement): void {
  for (const table of [...body.querySelectorAll('table')].toReversed())
    if (!isDataTable(table)) flattenTable(table);
}
