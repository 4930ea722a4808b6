import type { Table } from './cells';

/** The separator of the headings. Other lines may contain many commas in addresses. */
function findSeparator(text: string): string {
  const [headings = ''] = text.split('\n', 1);
  const count = (sign: string) => headings.split(sign).length;
  return ['\t', ';', ','].reduce((best, sign) => (count(sign) > count(best) ? sign : best));
}

/** Reads a CSV file or another text with separated values; quoted cells may contain separators and line breaks. */
export function readSeparatedValues(text: string): Table {
  const separator = findSeparator(text);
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
    else if (sign === '\n') rows.push(['']);
    else if (sign !== '\r') row[cell] += sign;
  }
  return rows;
}
