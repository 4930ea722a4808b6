import type { Block, TextRun } from './document-blocks';

/** Widths of the characters from the blank to "~" in Helvetica, in thousandths of the font size. */
const WIDTHS =
  '278 278 355 556 556 889 667 191 333 333 389 584 278 333 278 278 556 556 556 556 556 556 556 556 556 556 278 278 584 584 584 556 1015 667 667 722 722 667 611 778 722 278 500 667 556 833 722 778 667 778 722 667 611 722 667 944 667 667 611 278 278 278 469 556 333 556 556 500 556 556 278 556 556 222 222 500 222 833 556 556 556 556 333 500 278 556 500 722 500 500 500 334 260 334 584'
    .split(' ')
    .map((width) => Number(width) / 1000);
/** Width of a character relative to the font size. */
const widthOf = (sign: string): number =>
  sign > 'ɏ' ? 1 : (WIDTHS[(sign.normalize('NFD').codePointAt(0) ?? 0) - 32] ?? 0.556);
export const measure = (text: string): number =>
  Array.from(text, widthOf).reduce((sum, width) => sum + width, 0);

/** Closing punctuation, which may exceed the line instead of starting the next one. */
const CLOSING = /^[、。》】！），：；？]+$/;
/** Lines may break after a blank and next to any Chinese character, except before closing punctuation. */
const WORDS = /(?<=\s)|(?:(?<=[\u2E80-\uFFFF])|(?=[\u2E80-\uFFFF]))(?![、。》】！），：；？])/u;

/** Breaks text into lines and keeps the format of its parts. */
export function wrapText(text: readonly TextRun[], size: number, available: number): TextRun[][] {
  const lines: TextRun[][] = [[]];
  let width = 0;
  const add = (words: string, run: TextRun) => {
    const line = lines.at(-1)!;
    const last = line.at(-1);
    if (last && last.bold === run.bold && last.isStruck === run.isStruck) last.text += words;
    else line.push({ ...run, text: words });
    width += measure(words) * size;
  };
  const next = () => {
    lines.push([]);
    width = 0;
  };
  for (const run of text)
    for (const [index, line] of run.text.split('\n').entries()) {
      if (index) next();
      for (const word of line.split(WORDS)) {
        const fits = (letters: string) =>
          CLOSING.test(letters) || width + measure(letters.trimEnd()) * size <= available;
        if (width && !fits(word)) next();
        if (fits(word)) add(word, run);
        // A word wider than a whole line, such as an address, is broken at any character.
        else
          for (const sign of word) {
            if (width && !fits(sign)) next();
            add(sign, run);
          }
      }
    }
  return lines;
}

const PADDING = 10;

/** Widths of table columns. Each column fits its longest word, if there is enough space. */
export function columnWidths(rows: NonNullable<Block['rows']>, size: number, room: number): number[] {
  const widest = (texts: string[]) => Math.max(...texts.map(measure)) * size + PADDING;
  const columns = (rows[0] ?? []).map((_, index) => {
    const cells = rows.map((row) => (row[index]?.text ?? []).map(({ text }) => text).join(''));
    return { minWidth: widest(cells.flatMap((cell) => cell.trim().split(WORDS))), fullWidth: widest(cells) };
  });
  const sum = (field: 'minWidth' | 'fullWidth') =>
    columns.reduce((total, column) => total + column[field], 0);
  const [least, whole] = [sum('minWidth'), sum('fullWidth')];
  if (whole <= room) return columns.map((column) => (column.fullWidth * room) / whole);
  if (least >= room) return columns.map((column) => (column.minWidth * room) / least);
  const share = (room - least) / (whole - least);
  return columns.map((column) => column.minWidth + (column.fullWidth - column.minWidth) * share);
}
