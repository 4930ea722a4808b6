/** Escapes cells that spreadsheet programs would run as formulas; customers wrote these texts. */
const escapeFormula = (text: string): string => (/^[=+\-@]/.test(text) ? `'${text}` : text);
/** Starts with a byte order mark, by which Excel recognises UTF-8. */
export const csv = (rows: (string | number)[][]): string =>
  `\uFEFF${rows.map((row) => row.map((value) => `"${escapeFormula(String(value)).replaceAll('"', '""')}"`).join(',')).join('\r\n')}`;
