/**
 * Texts that a spreadsheet converts when pasted: customs codes lose leading zeros, phone numbers their "+", long
 * numbers their last digits; "3-5" and "2024-05" become dates and "12E5" a number. Formulas are calculated, which is unsafe
 * for foreign texts.
 */
const CONVERTED_TEXT =
  /^(?:0\d+(?:\.\d+)?|\+\d{7,}|\d{12,}|\d{1,2}(?:[-/]\d{1,2}){1,2}|\d{4}[-/]\d{1,2}|\d+E\d+|[=@].*|[-+](?!(?:[\d,]+|[\d,]*\.\d+)%?$).+)$/is;
/** Customs codes such as "8539.50", and prices, lose the last zero. They stay numbers, so that prices can be added up. */
const LAST_ZERO = /^\d+\.(\d*0)$/;

/** The style with which a spreadsheet pastes a cell unchanged; empty if none is needed. */
export function spreadsheetFormat(text: string): string {
  if (CONVERTED_TEXT.test(text)) return String.raw`mso-number-format:'\@'`;
  const [, decimals] = LAST_ZERO.exec(text) ?? [];
  return decimals ? `mso-number-format:'0.${'0'.repeat(decimals.length)}'` : '';
}
/** The same as a `style` attribute. */
export function spreadsheetStyle(text: string): string {
  const format = spreadsheetFormat(text);
  return format && ` style="${format}"`;
}
