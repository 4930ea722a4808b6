import { splitRow, startsWithBar } from '@/design/markdown/table-row';
import { validateEmail } from '@/design/values/email-address';
import { columnOf } from '@/prospects/data/column-headings';
import { countryFlagNameMap } from '@/prospects/data/countries';
import { findCountryCode } from '@/prospects/data/country-code';
import { joinLines, isTotalRow, toSimplified } from '@/prospects/data/table-cells';
import type { BackgroundCheckCompanyInput } from '../types';
import { parseCompanyLine } from './company-line';

/** The columns that identify a company. */
export interface Columns {
  /** -1 if there is none. */
  name: number;
  sites: readonly number[];
}

const lettersOf = (cell: string): string =>
  toSimplified(cell.toLowerCase().replaceAll(/\(.*?\)|（.*?）|[^\p{L}]/gu, ''));

/** Headings of columns that say nothing about a company, in one or both languages. */
const OTHER_HEADING =
  /^(?=.)(?:序号|编号|排名|品牌|日期|时间|年份|金额|数量|状态)?(?:s?no|nr|number|rank|ranking|brand|date|year|amount|quantity|qty|hscode|status)?$/;
const isHeading = (cell: string): boolean =>
  columnOf(cell) !== undefined || OTHER_HEADING.test(lettersOf(cell));

/** Headings of company names, the clearest first. The others may also head a column of persons or products. */
const NAME_RANKS = [
  /.(?:名|名称|全称|name)$/,
  /^(?:公司|企业|单位|company|organi[sz]ation|firma|empresa|entreprise|azienda|компания|организация)/,
  /^(?!名称|全称|name)/,
  /^/,
];
const rankOf = (cell: string): number =>
  columnOf(cell) === 'display_name'
    ? NAME_RANKS.findIndex((rank) => rank.test(lettersOf(cell)))
    : NAME_RANKS.length;

const cellsOf = (line: string): string[] => line.split('\t').map((cell) => cell.trim());

/** Whether a cell holds a number or an address, as headings and names rarely do. */
const isValue = (cell: string): boolean => /[\d@]/.test(cell) || parseCompanyLine(cell)?.domain !== undefined;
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

/**
 * Finds the columns if the line is a heading row. Headings must be recognized, or they would be checked and charged as a
 * company. `linesBelow`: the following rows, if there is nothing but a title above.
 */
export function columnsIn(line: string, linesBelow: readonly string[]): Columns | undefined {
  const cells = cellsOf(line);
  const ranks = cells.map(rankOf);
  const rank = Math.min(...ranks);
  const name = rank < NAME_RANKS.length ? ranks.indexOf(rank) : -1;
  const filled = cells.filter(Boolean);
  const headings = filled.filter(isHeading);
  const others = filled.length - headings.length;
  const valueColumns = headings.length ? valueColumnsBelow(cells, linesBelow) : [];
  // "企业" in every row is a kind of company, not a heading.
  const isRepeated =
    filled.length > 1 && linesBelow.some((below) => cellsOf(below)[name] === (cells[name] ?? null));
  const areMostHeadings = headings.length > 1 && headings.length > others && (name >= 0 || !others);
  const hasHeadingsUpToName =
    name >= 0 && !isRepeated && cells.slice(0, name).every((cell) => !cell || isHeading(cell));
  const isHeadingRow =
    rank === 0 ||
    areMostHeadings ||
    (linesBelow.length > 0 && hasHeadingsUpToName) ||
    valueColumns.length > 0;
  if (!isHeadingRow) return undefined;
  const sites = cells.flatMap((cell, at) =>
    ['website_url', 'domain'].includes(columnOf(cell) ?? '') ? at : [],
  );
  const unknown = cells.findIndex((cell, at) => cell && !isHeading(cell) && !valueColumns.includes(at));
  return { name: name < 0 && valueColumns.length ? unknown : name, sites };
}

/** Joins the lines of multi-line cells, which spreadsheets copy in quotes. */
export const joinMultilineCells = (text: string): string =>
  text.replaceAll(/(?<=^|[\t\n])"((?:[^"\t\n]|"")*\n(?:[^"\t]|"")*)"(?=[\t\r\n]|$)/g, (_, cell: string) =>
    joinLines(cell).replaceAll('""', '"'),
  );

/** Converts a row of a Markdown table, as copied from a chat, into tab-separated cells. */
export function withoutMarkdown(line: string): string {
  if (!startsWithBar(line)) return line;
  const cells = splitRow(line).map((cell) =>
    cell.replaceAll(/\*\*|`/g, '').replaceAll(/\[([^\]]*)\]\([^)]*\)/g, '$1'),
  );
  return cells.every((cell) => /^:?-+:?$/.test(cell)) ? '' : cells.join('\t');
}

/** The cells of a line in a CSV file, where quotes may contain the separator. */
const cellsOfCsv = (line: string, separator: string): string[] =>
  line.split(new RegExp(String.raw`[${separator}](?=(?:[^"]*"[^"]*")*[^"]*$)`)).map((cell) =>
    cell
      .trim()
      .replace(/^"(.*)"$/, '$1')
      .replaceAll('""', '"'),
  );

/** Converts the text of a CSV file with headings, and rows such as "Acme | acme.com", into tab-separated cells. */
export function withTabs(lines: readonly string[]): readonly string[] {
  const [first = '', ...below] = lines.filter((line) => line.trim());
  if (first.includes('\t')) return lines;
  const separator = [';', ',', '，'].find((mark) => {
    const cells = cellsOfCsv(first, mark);
    if (cells.filter(isHeading).length < 2) return false;
    return columnsIn(
      cells.join('\t'),
      below.map((line) => cellsOfCsv(line, mark).join('\t')),
    );
  });
  return lines.map((line) =>
    separator ? cellsOfCsv(line, separator).join('\t') : line.replaceAll(' | ', '\t'),
  );
}

/** Whether a cell names a country, as a code or in full. */
const isCountry = (cell: string): boolean =>
  cell.toLowerCase() in countryFlagNameMap || findCountryCode(cell) !== undefined;
/** "A60.E27", "5.1H12": a stand at a fair, or a model. */
const isStand = (cell: string): boolean => /\d.*\d/.test(cell) && !/\p{L}{2}/u.test(cell);
/** Whether a cell of a table without headings may be a company's name. "企业" and "经销商" are kinds of companies. */
const isLikelyName = (cell: string): boolean => !isCountry(cell) && !isStand(cell) && !columnOf(cell);

/** The first address of a cell with several ones. */
function firstAddress(cell: string): string {
  const parts = cell.split(/[\s,;/，；、]+/).filter(Boolean);
  return (parts.every(validateEmail) && parts[0]) || cell;
}

/** Parses a row copied from a spreadsheet into a company with its name, domain and mail address. */
export function parseCopiedRow(line: string, columns?: Columns): BackgroundCheckCompanyInput | null {
  const texts = cellsOf(line).map(firstAddress);
  const { name: nameColumn, sites = [] } = columns ?? {};
  const parsed = texts.map((text, at) => parseCompanyLine(text, sites.includes(at)));
  const cells = parsed.filter((cell) => cell !== null);
  const domain = (sites.length ? sites.map((at) => parsed[at]) : cells).find((cell) => cell?.domain)?.domain;
  const email = cells.find((cell) => cell.email)?.email;
  if (!domain && !email && isTotalRow(texts)) return null;
  const names = cells.filter((cell) => !cell.domain && !cell.email && /\p{L}/u.test(cell.company_name));
  const name =
    nameColumn === undefined
      ? (names.find((cell) => isLikelyName(cell.company_name)) ?? names[0] ?? cells[0])
      : (parsed[nameColumn] ?? cells.find((cell) => cell.domain ?? cell.email));
  if (!name || cells.length === 1) return name ?? null;
  return {
    company_name: name.company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: cellsOf(line).filter(Boolean).join(' | '),
  };
}
