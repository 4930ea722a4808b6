/** The texts of a sheet; rows may differ in length. */
export type Table = string[][];

/** Shared by the readers of old and new workbooks. Rows by their number. */
export type Rows = Map<number, string[]>;

export function write(row: string[], column: number, text: string): void {
  while (row.length < column) row.push('');
  row[column] = text;
}

/** Copies the text of a merged cell to all its rows, but not to further columns: there it is a title. */
export function fillMerged(rows: Rows, column: number, top: number, bottom: number): void {
  const text = rows.get(top)?.[column] ?? '';
  for (let number = top + 1; number <= bottom; number += 1) {
    const row = rows.get(number);
    if (row) write(row, column, text);
  }
}

/** Whether a number format shows a date; `own` holds the formats defined in the workbook. */
export function isDateFormat(id: number, own: ReadonlyMap<number, string>): boolean {
  const code = own.get(id);
  if (code !== undefined) return /[dmy]/i.test(code.replaceAll(/"[^"]*"|\[[^\]]*\]|\\./g, ''));
  return /^(?:1[4-7]|22|2[7-9]|3[0-6]|5[0-8])$/.test(String(id));
}

/** Rounds away binary errors such as 1.1000000000000001. Dates are stored as days; 25,569 is 1970-01-01. */
export function numberText(value: number, isDate: boolean): string {
  if (!isDate || value < 1 || value >= 2_958_466) return String(Number(value.toPrecision(15)));
  return new Date(Math.round((value - 25_569) * 86_400) * 1000).toISOString().slice(0, 10);
}
