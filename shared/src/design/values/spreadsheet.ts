/**
 * Texts that a spreadsheet converts when pasted: customs codes lose leading zeros, phone numbers their "+", long
 * numbers their last digits; "3-5" becomes a date and "12E5" a number. Formulas are calculated, which is unsafe for
 * foreign texts.
 */
const CONVERTED_TEXT =
  /^(?:0\d+|\+\d{7,}|\d{12,}|\d{1,2}(?:[-/]\d{1,2}){1,2}|\d+E\d+|[=@].*|[-+](?!(?:[\d,]+|[\d,]*\.\d+)%?$).+)$/is;

export const TEXT_STYLE = String.raw`mso-number-format:'\@'`;
/** The `style` attribute that makes a spreadsheet paste a cell as text; empty if the text would not be converted. */
export const spreadsheetTextStyle = (text: string): string =>
  CONVERTED_TEXT.test(text) ? ` style="${TEXT_STYLE}"` : '';
