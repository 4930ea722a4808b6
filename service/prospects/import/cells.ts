/** What workbooks old and new have in common. Rows by their number. */
export type Rows = Map<number, string[]>;

export function write(row: string[], column: number, text: string): void {
  while (row.length < column) row.push('');
  row[column] = text;
}

/** What is written over several rows belongs to each of them; a title over several columns stands once. */
export function fillMerged(rows: Rows, column: number, top: number, bottom: number): void {
  const text = rows.get(top)?.[column] ?? '';
  for (let number = top + 1; number <= bottom; number += 1) {
    const row = rows.get(number);
    if (row) write(row, column, text);
  }
}

/** Whether a format shows a number of days as a date; `own` are those that the workbook brings along. */
export function isDateFormat(id: number, own: ReadonlyMap<number, string>): boolean {
  const code = own.get(id);
  if (code !== undefined) return /[dmy]/i.test(code.replaceAll(/"[^"]*"|\[[^\]]*\]|\\./g, ''));
  return /^(?:1[4-7]|22|2[7-9]|3[0-6]|5[0-8])$/.test(String(id));
}

/** The price 1.1 stands there as 1.1000000000000001. Days are counted; 25,569 is the first of 1970. */
export function numberText(value: number, isDate: boolean): string {
  if (!isDate || value < 1 || value >= 2_958_466) return String(Number(value.toPrecision(15)));
  return new Date(Math.round((value - 25_569) * 86_400) * 1000).toISOString().slice(0, 10);
}
