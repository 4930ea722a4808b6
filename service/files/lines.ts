import type { Part, Run } from './document-parts';

/** How wide the letters of a page are, as a share of their height. */
function widthOf(sign: string): number {
  if (sign > 'ɏ') return 1;
  if (/[ !'(),./:;I[\]fijlrt|-]/.test(sign)) return 0.3;
  return /[%@MWmw]/.test(sign) ? 0.9 : /[A-Z]/.test(sign) ? 0.7 : 0.56;
}
const measure = (text: string): number => Array.from(text, widthOf).reduce((sum, width) => sum + width, 0);

/** They stand past the end of a line rather than at the beginning of the next. */
const CLOSING = /^[、。》】！），：；？]+$/;
/** A line may end after a blank and beside any Chinese sign, but not before a closing one. */
const WORDS = /(?<=\s)|(?:(?<=[\u2E80-\uFFFF])|(?=[\u2E80-\uFFFF]))(?![、。》】！），：；？])/u;

/** Breaks a text into lines between its words; each keeps which of them are bold. */
export function wrapped(text: readonly Run[], size: number, room: number): Run[][] {
  const lines: Run[][] = [[]];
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
    for (const [at, line] of words.split('\n').entries()) {
      if (at) next();
      for (const word of line.split(WORDS)) {
        const fits = (letters: string) =>
          CLOSING.test(letters) || width + measure(letters.trimEnd()) * size <= room;
        if (width && !fits(word)) next();
        if (fits(word)) add(word, bold);
        // What is wider than a whole line, as an address, ends where the line does.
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

/** How wide the columns of a table are: each has room for its longest word, where there is room at all. */
export function columnWidths(rows: NonNullable<Part['rows']>, size: number, room: number): number[] {
  const widest = (texts: string[]) => Math.max(...texts.map(measure)) * size + PADDING;
  const columns = (rows[0] ?? []).map((_, at) => {
    const cells = rows.map((row) => (row[at]?.text ?? []).map(({ text }) => text).join(''));
    return { least: widest(cells.flatMap((cell) => cell.trim().split(WORDS))), whole: widest(cells) };
  });
  const sum = (field: 'least' | 'whole') => columns.reduce((total, column) => total + column[field], 0);
  const [least, whole] = [sum('least'), sum('whole')];
  if (whole <= room) return columns.map((column) => (column.whole * room) / whole);
  if (least >= room) return columns.map((column) => (column.least * room) / least);
  const share = (room - least) / (whole - least);
  return columns.map((column) => column.least + (column.whole - column.least) * share);
}
