import { blocksOf, type Block, type TextRun } from './document-blocks';
import { columnWidths, measure, wrapText } from './line-layout';
import { textOperators, withKnownCharacters } from './pdf-text';
import type { Picture } from './picture';

/** An A4 page with its margins, in points. */
const [LEFT, TOP, WIDTH, BOTTOM] = [56, 786, 483, 60];
const INSET = 16;
/** The font size of normal text and of each heading level. */
const FONT_SIZES = [10.5, 18, 15, 13, 12, 11, 11];

/** Lays out markdown on pages. Returns the drawing operators of each page, and the pictures that they refer to. */
export function layOutPages(markdown: string): { pages: string[]; pictures: Picture[] } {
  const pictures: Picture[] = [];
  const pages: string[][] = [[]];
  /** The height above the bottom of the page at which drawing continues. */
  let y = TOP;
  const draw = (operators: string) => pages.at(-1)!.push(operators);
  const ensureSpace = (height: number) => {
    if (y - height >= BOTTOM) return;
    pages.push([]);
    y = TOP;
  };
  const writeLine = (line: TextRun[], x: number, size: number, bold: boolean) => {
    const words = line.map(
      (run) => `${run.bold || bold ? '2 Tr 0.35 w' : '0 Tr'} ${textOperators(run.text, size)}`,
    );
    draw(`BT ${x} ${y - size} Td ${words.join(' ')} ET`);
    let start = x;
    for (const { text, isStruck } of line) {
      const end = start + measure(text) * size;
      if (isStruck) draw(`0.7 w ${start} ${y - size * 0.7} m ${end} ${y - size * 0.7} l S`);
      start = end;
    }
  };

  function addPicture(picture: Picture): void {
    const { width, height } = picture;
    ensureSpace(height);
    y -= height;
    draw(`q ${width} 0 0 ${height} ${LEFT} ${y} cm /P${pictures.push(picture)} Do Q`);
    y -= 10;
  }

  function addTable(rows: NonNullable<Block['rows']>, size: number, lineHeight: number): void {
    const widths = columnWidths(rows, size, WIDTH);
    const startOf = (column: number) => widths.slice(0, column).reduce((sum, width) => sum + width, LEFT);
    rows.forEach((cells, row) => {
      const texts = cells.map((cell, column) => wrapText(cell.text, size, (widths[column] ?? 0) - 10));
      const height = Math.max(...texts.map((lines) => lines.length)) * lineHeight + 5;
      ensureSpace(height);
      const top = y;
      texts.forEach((lines, column) => {
        lines.forEach((line, index) => {
          y = top - 4 - index * lineHeight;
          writeLine(line, startOf(column) + 5, size, row === 0);
        });
      });
      y = top - height;
      draw(`0.8 G 0.5 w ${LEFT} ${y} ${WIDTH} ${height} re S 0 G`);
    });
    y -= 10;
  }

  function addText({ level, inset, mark, text }: Block, size: number, lineHeight: number): void {
    const lines = wrapText([{ text: mark }, ...text], size, WIDTH - inset * INSET);
    if (level) y -= size * 0.6;
    // Keeps a heading on the same page as the text that follows.
    ensureSpace(lineHeight * (level ? 3 : 1));
    for (const line of lines) {
      ensureSpace(lineHeight);
      writeLine(line, LEFT + inset * INSET, size, level > 0);
      y -= lineHeight;
    }
    y -= 4;
  }

  for (const block of blocksOf(withKnownCharacters(markdown))) {
    const size = FONT_SIZES[block.level] ?? 10.5;
    const lineHeight = size * 1.6;
    if (block.picture) addPicture(block.picture);
    else if (block.rows) addTable(block.rows, size, lineHeight);
    else addText(block, size, lineHeight);
  }
  return { pages: pages.map((operators) => operators.join('\n')), pictures };
}
