/** Splits a table line into cells; "\|" is a "|" within a cell. */
export function splitRow(line: string): string[] {
  const inner = line
    .trim()
    .replace(/^\|/, '')
    .replace(/(?<!\\)\|$/, '');
  if (!inner.includes('\\')) return inner.split('|').map((cell) => cell.trim());
  return inner.split(/(?<!\\)\|/).map((cell) => cell.replaceAll('\\|', '|').trim());
}

const DELIMITER_ROW = /^ {0,3}\|?[ \t]*:?-+:?[ \t]*(?:\|[ \t]*:?-+:?[ \t]*)*\|?[ \t]*$/;
const LEADING_BAR = /^ {0,3}\|/;

export const startsWithBar = (line: string): boolean => LEADING_BAR.test(line);

/**
 * Whether two lines are the header and the delimiter of a table. If both start with "|", the number of columns may
 * differ, as assistants sometimes miscount.
 */
export const isTableStart = (header: string, delimiter: string): boolean =>
  delimiter.includes('|') &&
  DELIMITER_ROW.test(delimiter) &&
  header.includes('|') &&
  ((startsWithBar(header) && startsWithBar(delimiter)) ||
    splitRow(header).length === splitRow(delimiter).length);

export type Align = 'left' | 'center' | 'right' | undefined;

export const readAlign = (delimiter: string): Align[] =>
  splitRow(delimiter).map((cell) => {
    const [left, right] = [cell.startsWith(':'), cell.endsWith(':')];
    return left && right ? 'center' : right ? 'right' : left ? 'left' : undefined;
  });
