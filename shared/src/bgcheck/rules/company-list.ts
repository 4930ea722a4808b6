import type { BackgroundCheckCompanyInput } from '../types';
import { parseCompanyLine } from './company-line';
import { joinMultilineCells, parseCopiedRow, withoutMarkdown, withTabs } from './copied-table';
import { columnsIn, type Columns } from './heading-row';

/**
 * The key for finding duplicates. Rows of a table are compared by name and domain only: a table may list several contacts of
 * a company, or the same address in many rows.
 */
const identityOf = ({ company_name, domain, email, raw_row }: BackgroundCheckCompanyInput): string =>
  (raw_row ? `${company_name} ${domain ?? ''}` : (email ?? domain ?? company_name)).toLowerCase();

/** The maximum number of title rows above the headings of a table. */
const MAX_TITLES = 2;

interface ParsedCompany {
  company: BackgroundCheckCompanyInput;
  /** The line numbers that contain it. */
  lines: number[];
}

function readLines(texts: readonly string[]): ParsedCompany[] {
  const lines = withTabs(texts.map(withoutMarkdown));
  const companies = new Map<string, ParsedCompany>();
  const rowsAbove: string[] = [];
  const titlesAbove = () => rowsAbove.filter((row) => !companies.get(row)?.company.raw_row);
  let columns: Columns | undefined;
  for (const [at, line] of lines.entries()) {
    const isBelowTitles = /[^\t]\t+[^\t]/.test(line) && companies.size === titlesAbove().length;
    const isFirst = !columns && (!companies.size || (isBelowTitles && companies.size <= MAX_TITLES));
    const found = columnsIn(line, isFirst ? lines.slice(at + 1).filter((next) => next.trim()) : []);
    if (found) {
      if (!columns && rowsAbove.length <= MAX_TITLES) titlesAbove().forEach((row) => companies.delete(row));
      columns = found;
      continue;
    }
    const isRow = line.includes('\t');
    const company = isRow ? parseCopiedRow(line, columns) : parseCompanyLine(line);
    if (!company) continue;
    const identity = identityOf(company);
    const existing = companies.get(identity);
    if (existing) {
      existing.lines.push(at);
      continue;
    }
    companies.set(identity, { company, lines: [at] });
    if (isRow) rowsAbove.push(identity);
  }
  return [...companies.values()];
}

const linesOf = (text: string): string[] => joinMultilineCells(text).split(/\r?\n/);

/** Parses a text with one company per line, without duplicates. */
export const parseCompanyList = (text: string): BackgroundCheckCompanyInput[] =>
  readLines(linesOf(text)).map(({ company }) => company);

/** Removes the lines of some companies; returns an empty text if no company remains. */
export function removeCompanies(
  text: string,
  isRemoved: (company: BackgroundCheckCompanyInput) => boolean,
): string {
  const lines = linesOf(text);
  const companies = readLines(lines);
  const removed = companies.filter(({ company }) => isRemoved(company));
  if (!removed.length) return text;
  if (removed.length === companies.length) return '';
  const removedLines = new Set(removed.flatMap((entry) => entry.lines));
  return lines.filter((_, index) => !removedLines.has(index)).join('\n');
}
