import { columnOf } from '@/prospects/data/column-headings';
import { toSimplified } from '@/prospects/data/table-cells';
import { parseCompanyLine } from './company-line';

/** The columns that identify a company. */
export interface Columns {
  /** -1 if there is none. */
  name: number;
  sites: readonly number[];
}

export const lettersOf = (cell: string): string =>
  toSimplified(cell.toLowerCase().replaceAll(/\(.*?\)|（.*?）|[^\p{L}]/gu, ''));

/** Headings of columns that say nothing about a company, in one or both languages. */
const OTHER_HEADING =
  /^(?=.)(?:序号|编号|排名|品牌|日期|时间|年份|金额|数量|状态)?(?:s?no|nr|number|rank|ranking|brand|date|year|amount|quantity|qty|hscode|status)?$/;
export const isHeading = (cell: string): boolean =>
  columnOf(cell) !== undefined || OTHER_HEADING.test(lettersOf(cell));

const COMPANY =
  /^(?:公司|企业|单位|company|organi[sz]ation|firma|empresa|entreprise|azienda|компания|организация)/;
/** "公司名称". Other headings of company names, such as "名称", may also head persons or products. */
const isClearNameHeading = (cell: string): boolean => /.(?:名|名称|全称|name)$/.test(lettersOf(cell));
/** Ranks headings of company names, the clearest lowest: "公司名称", "公司", "客户", "名称". */
function rankNameHeading(cell: string): number {
  if (isClearNameHeading(cell)) return 1;
  const letters = lettersOf(cell);
  if (COMPANY.test(letters)) return 2;
  return /^(?:名称|全称|name)/.test(letters) ? 4 : 3;
}
/** Returns the column with the clearest heading of company names, -1 if there is none. */
function findNameColumn(cells: readonly string[]): number {
  const candidates = cells.filter((cell) => columnOf(cell) === 'display_name');
  const [clearest] = candidates.toSorted((one, other) => rankNameHeading(one) - rankNameHeading(other));
  return clearest === undefined ? -1 : cells.indexOf(clearest);
}

export const cellsOf = (line: string): string[] => line.split('\t').map((cell) => cell.trim());

/** Whether a cell holds a number or an address, as headings and names rarely do. */
export const isValue = (cell: string): boolean =>
  /[\d@]/.test(cell) || parseCompanyLine(cell)?.domain !== undefined;
/** Finds the columns with only numbers and addresses below a row of words, which must be their headings. */
function findValueColumns(cells: readonly string[], linesBelow: readonly string[]): number[] {
  if (cells.some(isValue)) return [];
  const rows = linesBelow.map(cellsOf);
  const valuesIn = (column: number) => rows.flatMap((row) => row[column] || []);
  const columns = [...cells.keys()].filter(
    (column) => cells[column] && valuesIn(column).length && valuesIn(column).every(isValue),
  );
  const isCoincidence = columns.flatMap(valuesIn).length < 2;
  return isCoincidence ? [] : columns;
}

export const siteColumnsIn = (cells: readonly string[]): number[] =>
  cells.flatMap((cell, at) => (['website_url', 'domain'].includes(columnOf(cell) ?? '') ? at : []));

/**
 * Finds the columns if the line is a heading row. Headings must be recognized, or they would be checked and charged as a
 * company. `linesBelow` are the following rows; empty in the middle of a list, where only clear headings count.
 */
export function columnsIn(line: string, linesBelow: readonly string[]): Columns | undefined {
  const cells = cellsOf(line);
  const sites = siteColumnsIn(cells);
  const filled = cells.filter(Boolean);
  const headings = filled.filter(isHeading);
  const valueColumns = headings.length ? findValueColumns(cells, linesBelow) : [];
  const hasValuesBelow = valueColumns.length > 0;

  const name = findNameColumn(cells);
  if (name >= 0) {
    const areMostHeadings = headings.length > 1 && headings.length > filled.length / 2;
    const isClear = isClearNameHeading(cells[name]!) || hasValuesBelow || areMostHeadings;
    return isClear || headsRowsBelow(cells, name, linesBelow) ? { name, sites } : undefined;
  }

  const areAllHeadings = headings.length > 1 && headings.length === filled.length;
  if (!hasValuesBelow && !areAllHeadings) return undefined;
  // The names then stand below the first unknown heading, which may be in another language.
  const isUnknown = (cell: string, at: number) => cell && !isHeading(cell) && !valueColumns.includes(at);
  return { name: cells.findIndex(isUnknown), sites };
}

/** Whether an unclear heading, such as "企业", heads the rows below. */
function headsRowsBelow(cells: readonly string[], name: number, linesBelow: readonly string[]): boolean {
  const areHeadingsBefore = cells.slice(0, name).every((cell) => !cell || isHeading(cell));
  const isTable = cells.filter(Boolean).length > 1;
  const isRepeated = linesBelow.some((below) => cellsOf(below)[name] === cells[name]);
  // In a table, a repeated "企业" is a value: the kind of each company. In a plain list, the heading is repeated.
  const isValueOfColumn = isTable && isRepeated;
  return linesBelow.length > 0 && areHeadingsBefore && !isValueOfColumn;
}
