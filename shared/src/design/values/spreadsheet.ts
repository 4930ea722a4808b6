/**
 * Spreadsheets change them: customs codes lose their first zero, phones their plus, long numbers their last digits, "3-5" becomes
 * a day and "12E5" a million. Whatever begins like a formula is worked out: "+86-138-…", and what a stranger has written.
 */
const TAKEN_FOR_ANOTHER =
  /^(?:0\d+|\+\d{7,}|\d{12,}|\d{1,2}(?:[-/]\d{1,2}){1,2}|\d+E\d+|[=@].*|[-+](?!(?:[\d,]+|[\d,]*\.\d+)%?$).+)$/is;

export const TEXT_STYLE = String.raw`mso-number-format:'\@'`;
/** The style of a copied cell with which a spreadsheet takes its text as it is; nothing where it does so anyway. */
export const asText = (text: string): string =>
  TAKEN_FOR_ANOTHER.test(text) ? ` style="${TEXT_STYLE}"` : '';
