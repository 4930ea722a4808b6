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

/** Headings of company names, the clearest first. All but the first may also head persons or products. */
const NAME_HEADINGS = [
  // "公司名称"
  /.(?:名|名称|全称|name)$/,
  // "Company"
  /^(?:公司|企业|单位|company|organi[sz]ation|firma|empresa|entreprise|azienda|компания|организация)/,
  // "客户"
  /^(?!名称|全称|name)/,
  // "名称"
  /^/,
] as const;
const isClearNameHeading = (cell: string): boolean => NAME_HEADINGS[0].test(lettersOf(cell));
/** Returns the column with the clearest heading of company names, -1 if there is none. */
function findNameColumn(cells: readonly string[]): number {
  const columns = NAME_HEADINGS.map((heading) =>
    cells.findIndex((cell) => columnOf(cell) === 'display_name' && heading.test(lettersOf(cell))),
  );
  return columns.find((column) => column >= 0) ?? -1;
}

export const cellsOf = (line: string): string[] => line.split('\t').map((cell) => cell.trim());

/** Whether a cell holds a number or an address, as headings and names rarely do. */
export const isValue = (cell: string): boolean =>
  /[\d@]/.test(cell) || parseCompanyLine(cell)?.domain !== undefined;
/** The columns that have words in the first row and only numbers or addresses, at least two in all, in the rows below. */
function valueColumnsBelow(cells: readonly string[], linesBelow: readonly string[]): number[] {
  if (cells.some(isValue)) return [];
  const rows = linesBelow.map(cellsOf);
  const valuesOf = (at: number) => rows.flatMap((row) => row[at] || []);
  const columns = cells.flatMap((cell, at) =>
    cell && valuesOf(at).length && valuesOf(at).every(isValue) ? at : [],
  );
  return columns.flatMap(valuesOf).length > 1 ? columns : [];
}

export const siteColumnsIn = (cells: readonly string[]): number[] =>
  cells.flatMap((cell, at) => (['website_url', 'domain'].includes(columnOf(cell) ?? '') ? at : []));

/**
 * Finds the columns if the line is a heading row. Headings must be recognized, or they would be checked and charged as a
 * company. `linesBelow`: the following rows, if there is nothing but a title above.
 */
export function columnsIn(line: string, linesBelow: readonly string[]): Columns | undefined {
  const cells = cellsOf(line);
  const sites = siteColumnsIn(cells);
  const filled = cells.filter(Boolean);
  const headings = filled.filter(isHeading);
  const valueColumns = headings.length ? valueColumnsBelow(cells, linesBelow) : [];
  const name = findNameColumn(cells);
  if (name < 0) {
    const areAllHeadings = headings.length > 1 && headings.length === filled.length;
    if (!valueColumns.length && !areAllHeadings) return undefined;
    // The names stand below a heading in another language.
    const isUnknown = (cell: string, at: number) => cell && !isHeading(cell) && !valueColumns.includes(at);
    return { name: cells.findIndex(isUnknown), sites };
  }
  const areMostHeadings = headings.length > 1 && headings.length > filled.length / 2;
  const areHeadingsBefore = cells.slice(0, name).every((cell) => !cell || isHeading(cell));
  // "企业" in every row is a kind of company, not a heading.
  const isRepeated = filled.length > 1 && linesBelow.some((below) => cellsOf(below)[name] === cells[name]);
  const isHeadingRow =
    isClearNameHeading(cells[name]!) ||
    valueColumns.length > 0 ||
    areMostHeadings ||
    (linesBelow.length > 0 && areHeadingsBefore && !isRepeated);
  return isHeadingRow ? { name, sites } : undefined;
}
