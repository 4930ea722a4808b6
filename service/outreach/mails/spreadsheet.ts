/** A cell that begins like a formula is none: customers have written these texts. */
const cell = (text: string): string => (/^[=+\-@]/.test(text) ? `'${text}` : text);
/** Begins with a mark by which Excel knows the letters. */
export const csv = (rows: string[][]): string =>
  `\uFEFF${rows.map((row) => row.map((value) => `"${cell(value).replaceAll('"', '""')}"`).join(',')).join('\r\n')}`;
export const SHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
