import type { Table } from './cells';

/** Removes the marks that prevent spreadsheet programs from reading a cell as a number or formula. */
const removeMarks = (cell: string): string => cell.replace(/^="(.*)"$/s, '$1').replace(/^'(?=[=+\-@])/, '');

/**
 * The separator named in the file, or the one that occurs in most lines. The number of occurrences does
 * not count, since addresses may contain many commas.
 */
function findSeparator(text: string): string {
  const givenSeparator = /^sep=(.)\r?\n/.exec(text)?.[1];
  const lines = text
    .slice(0, 10_000)
    .replaceAll(/"[^"]*"?/g, '')
    .split(/[\r\n]+/);
  const count = (sign: string) => lines.filter((line) => line.includes(sign)).length;
  return givenSeparator ?? ['\t', ';', ','].reduce((best, sign) => (count(sign) > count(best) ? sign : best));
}

/** Reads separated values; quoted cells may contain separators and line breaks. */
function readCells(text: string, separator: string): Table {
  const rows: Table = [['']];
  let isQuoted = false;
  for (let at = 0; at < text.length; at += 1) {
    const sign = text[at] as string;
    const row = rows.at(-1) as string[];
    const cell = row.length - 1;
    if (isQuoted) {
      if (sign !== '"') row[cell] += sign;
      else if (text[at + 1] === '"') {
        row[cell] += '"';
        at += 1;
      } else isQuoted = false;
    } else if (sign === '"' && row[cell] === '') isQuoted = true;
    else if (sign === separator) row.push('');
    else if (sign === '\n' || (sign === '\r' && text[at + 1] !== '\n')) rows.push(['']);
    else if (sign !== '\r') row[cell] += sign;
  }
  return rows.map((row) => row.map(removeMarks));
}

/** Reads a CSV file or another text with separated values. */
export const readSeparatedValues = (text: string): Table =>
  readCells(text.replace(/^sep=.\r?\n/, ''), findSeparator(text));
