/** Helpers for tables of companies, pasted or read from a file. */

/** Traditional characters in table headings from 香港 and 台湾, and their simplified forms. */
const TRADITIONAL = '稱業戶買應單號編網郵國別區電話機聯絡職務產規時間額備註';
const SIMPLIFIED = '称业户买应单号编网邮国别区电话机联系职务产规时间额备注';
export const toSimplified = (heading: string): string =>
  heading.replaceAll(/\p{sc=Han}/gu, (character) => SIMPLIFIED[TRADITIONAL.indexOf(character)] ?? character);

/**
 * Joins the lines of a cell: names are wrapped by hand to fit their column. Chinese text is joined without a space.
 */
export const joinLines = (text: string): string =>
  text.replaceAll(/(?<=\p{sc=Han})\s*\n\s*(?=\p{sc=Han})/gu, '').replaceAll(/\s*\n\s*/g, ' ');

const CHINESE_TOTAL = /^\s*(?:合计|总计|小计|共计)\s*(?:[:：]|[（(]?\s*\d.*)?\s*$/;
const ENGLISH_TOTAL = /^\s*(?:sub|grand )?total\s*[:：]?\s*$/i;
/**
 * Whether a row contains totals. "Total" is also a company in France, so it only counts if the other cells contain
 * numbers.
 */
export const isTotalRow = (cells: readonly string[]): boolean =>
  cells.some((cell) => CHINESE_TOTAL.test(cell)) ||
  (cells.some((cell) => ENGLISH_TOTAL.test(cell)) &&
    cells.every((cell) => ENGLISH_TOTAL.test(cell) || /\d/.test(cell) || !/\p{L}/u.test(cell)));
