import { splitRow, startsWithBar } from '@/design/markdown/table-row';
import { validateEmail } from '@/design/values/email-address';
import { columnOf } from '@/prospects/data/column-headings';
import { countryFlagNameMap } from '@/prospects/data/country-names';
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

/** Finds the separator of a CSV file. Names contain commas too, so the first line must have headings. */
const findSeparator = ([first = '', ...below]: readonly string[]): string | undefined =>
  [';', ',', '，'].find((mark) => {
    const withMarkAsTab = (line: string) => cellsOfCsv(line, mark).join('\t');
    const hasHeadings = cellsOfCsv(first, mark).filter(isHeading).length > 1;
    return hasHeadings && columnsIn(withMarkAsTab(first), below.map(withMarkAsTab));
  });

/** Converts the text of a CSV file with headings, and rows such as "Acme | acme.com", into tab-separated cells. */
export function withTabs(lines: readonly string[]): readonly string[] {
  const filled = lines.filter((line) => line.trim());
  if (filled[0]?.includes('\t')) return lines;
  const separator = findSeparator(filled);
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

/** Finds the cell with the company's name in a table without headings. */
function findNameCell(
  cells: readonly BackgroundCheckCompanyInput[],
): BackgroundCheckCompanyInput | undefined {
  const names = cells.filter((cell) => !cell.domain && !cell.email && /\p{L}/u.test(cell.company_name));
  return names.find((cell) => isLikelyName(cell.company_name)) ?? names[0] ?? cells[0];
}

/** Parses a row copied from a spreadsheet into a company with its name, domain and mail address. */
export function parseCopiedRow(line: string, columns?: Columns): BackgroundCheckCompanyInput | null {
  const texts = cellsOf(line).map(firstAddress);
  const siteColumns = columns?.sites ?? [];
  const parsed = texts.map((text, column) => parseCompanyLine(text, siteColumns.includes(column)));
  const filled = parsed.filter((cell) => cell !== null);

  // Without a column of web sites, any cell can have the domain.
  const siteCells = siteColumns.length ? siteColumns.map((column) => parsed[column]) : filled;
  const domain = siteCells.find((cell) => cell?.domain)?.domain;
  const email = filled.find((cell) => cell.email)?.email;
  if (!domain && !email && isTotalRow(texts)) return null;

  // A company without a name is named after its address.
  const nameCell = columns
    ? (parsed[columns.name] ?? filled.find((cell) => cell.domain ?? cell.email))
    : findNameCell(filled);
  if (!nameCell) return null;
  if (filled.length === 1) return nameCell;
  return {
    company_name: nameCell.company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: cellsOf(line).filter(Boolean).join(' | '),
  };
}
