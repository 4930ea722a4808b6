import type { Block, TextRun } from './document-blocks';

/** Approximate width of a character relative to the font size. */
function widthOf(sign: string): number {
  if (sign > 'ɏ') return 1;
  if (/[ !'(),./:;I[\]fijlrt|-]/.test(sign)) return 0.3;
  return /[%@MWmw]/.test(sign) ? 0.9 : /[A-Z]/.test(sign) ? 0.7 : 0.56;
}
const measure = (text: string): number => Array.from(text, widthOf).reduce((sum, width) => sum + width, 0);

/** Closing punctuation, which may exceed the line instead of starting the next one. */
const CLOSING = /^[、。》】！），：；？]+$/;
/** Lines may break after a blank and next to any Chinese character, except before closing punctuation. */
const WORDS = /(?<=\s)|(?:(?<=[\u2E80-\uFFFF])|(?=[\u2E80-\uFFFF]))(?![、。》】！），：；？])/u;

/** Breaks text into lines and keeps which parts are bold. */
export function wrapText(text: readonly TextRun[], size: number, available: number): TextRun[][] {
  const lines: TextRun[][] = [[]];
  let width = 0;
  const add = (words: string, bold: boolean) => {
    const line = lines.at(-1)!;
    const last = line.at(-1);
    if (last?.bold === bold) last.text += words;
    else line.push({ text: words, bold });
    width += measure(words) * size;
  };
  const next = () => {
    lines.push([]);
    width = 0;
  };
  for (const { text: words, bold = false } of text)
    for (const [index, line] of words.split('\n').entries()) {
      if (index) next();
      for (const word of line.split(WORDS)) {
        const fits = (letters: string) =>
          CLOSING.test(letters) || width + measure(letters.trimEnd()) * size <= available;
        if (width && !fits(word)) next();
        if (fits(word)) add(word, bold);
        // A word wider than a whole line, such as an address, is broken at any character.
        else
          for (const sign of word) {
            if (width && !fits(sign)) next();
            add(sign, bold);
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
