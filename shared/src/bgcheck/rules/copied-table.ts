import { splitRow, startsWithBar } from '@/design/markdown/table-row';
import { validateEmail } from '@/design/values/email-address';
import { columnOf } from '@/prospects/data/column-headings';
import { countryFlagNameMap } from '@/prospects/data/countries';
import { findCountryCode } from '@/prospects/data/country-code';
import { joinLines, isTotalRow } from '@/prospects/data/table-cells';
import type { BackgroundCheckCompanyInput } from '../types';
import { parseCompanyLine } from './company-line';
import { cellsOf, columnsIn, isHeading, type Columns } from './heading-row';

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

/** Finds the company's name in a table without headings. */
function findName(cells: readonly BackgroundCheckCompanyInput[]): BackgroundCheckCompanyInput | undefined {
  const names = cells.filter((cell) => !cell.domain && !cell.email && /\p{L}/u.test(cell.company_name));
  return names.find((cell) => isLikelyName(cell.company_name)) ?? names[0] ?? cells[0];
}

/** Parses a row copied from a spreadsheet into a company with its name, domain and mail address. */
export function parseCopiedRow(line: string, columns?: Columns): BackgroundCheckCompanyInput | null {
  const texts = cellsOf(line).map(firstAddress);
  const { name: nameColumn, sites: siteColumns = [] } = columns ?? {};
  const parsed = texts.map((text, column) => parseCompanyLine(text, siteColumns.includes(column)));
  const filled = parsed.filter((cell) => cell !== null);
  const siteCells = siteColumns.length ? siteColumns.map((column) => parsed[column]) : filled;
  const domain = siteCells.find((cell) => cell?.domain)?.domain;
  const email = filled.find((cell) => cell.email)?.email;
  if (!domain && !email && isTotalRow(texts)) return null;
  const cellWithAddress = filled.find((cell) => cell.domain ?? cell.email);
  const nameCell = nameColumn === undefined ? findName(filled) : (parsed[nameColumn] ?? cellWithAddress);
  if (!nameCell) return null;
  if (filled.length === 1) return nameCell;
  return {
    company_name: nameCell.company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: cellsOf(line).filter(Boolean).join(' | '),
  };
}
