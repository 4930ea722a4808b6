/** Spreadsheets change them: customs codes lose their first zero, long numbers their last digits, "3-5" becomes a day. */
const TAKEN_FOR_ANOTHER = /^(?:0\d+|\+?\d{12,}|\d{1,2}[-/]\d{1,2})$/;

/** The style of a copied cell with which a spreadsheet takes its text as it is; nothing where it does so anyway. */
export const asText = (text: string): string =>
  TAKEN_FOR_ANOTHER.test(text) ? ` style="mso-number-format:'\\@'"` : '';
