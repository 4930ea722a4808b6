/** What lists of companies have in common, whether they are pasted into the client or read from a file. */

/** Signs in the headings of lists from 香港 and 台湾, and how they are written elsewhere. */
const TRADITIONAL = '稱業戶買應單號編網郵國別區電話機聯絡職務產規時間額備註';
const SIMPLIFIED = '称业户买应单号编网邮国别区电话机联系职务产规时间额备注';
export const simplified = (heading: string): string =>
  heading.replaceAll(/\p{sc=Han}/gu, (sign) => SIMPLIFIED[TRADITIONAL.indexOf(sign)] ?? sign);

/** Names are broken by hand to fit into their column; Chinese ones have no blank there. */
export const inOneLine = (text: string): string =>
  text.replaceAll(/(?<=\p{sc=Han})\s*\n\s*(?=\p{sc=Han})/gu, '').replaceAll(/\s*\n\s*/g, ' ');

const SUM = /^\s*(?:合计|总计|小计|共计)\s*(?:[:：]|[（(]?\s*\d.*)?\s*$/;
const TOTAL = /^\s*(?:sub|grand )?total\s*[:：]?\s*$/i;
/** The line that adds a list up. "Total" in France is a company: it is a sum where only figures stand beside it. */
export const isSum = (cells: readonly string[]): boolean =>
  cells.some((cell) => SUM.test(cell)) ||
  (cells.some((cell) => TOTAL.test(cell)) &&
    cells.every((cell) => TOTAL.test(cell) || /\d/.test(cell) || !/\p{L}/u.test(cell)));
