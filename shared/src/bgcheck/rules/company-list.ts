import type { BackgroundCheckCompanyInput } from '../types';
import { parseCompanyLine } from './company-line';
import { joinMultilineCells, parseCopiedRow, withoutMarkdown, withTabs } from './copied-table';
import { columnsIn, type Columns } from './heading-row';
import { likelyColumnsIn } from './likely-heading';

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

interface ParsedList {
  companies: ParsedCompany[];
  /** Rows that are probably headings, or titles above them, but may be companies. */
  likelyHeadings: ParsedCompany[];
}

function readLines(texts: readonly string[]): ParsedList {
  const lines = withTabs(texts.map(withoutMarkdown));
  const companies = new Map<string, ParsedCompany>();
  const likelyHeadings: ParsedCompany[] = [];
  const rowsAbove: string[] = [];
  const titlesAbove = () => rowsAbove.filter((row) => !companies.get(row)?.company.raw_row);
  let columns: Columns | undefined;
  for (const [at, line] of lines.entries()) {
    const isBelowTitles = /[^\t]\t+[^\t]/.test(line) && companies.size === titlesAbove().length;
    const isFirst = !columns && (!companies.size || (isBelowTitles && companies.size <= MAX_TITLES));
    const linesBelow = isFirst ? lines.slice(at + 1).filter((next) => next.trim()) : [];
    const certain = columnsIn(line, linesBelow);
    const found = certain ?? likelyColumnsIn(line, linesBelow);
    const isRow = line.includes('\t');
    const company = isRow ? parseCopiedRow(line, found ? undefined : columns) : parseCompanyLine(line);
    if (found) {
      const titles = !columns && rowsAbove.length <= MAX_TITLES ? titlesAbove() : [];
      if (!certain) likelyHeadings.push(...titles.flatMap((row) => companies.get(row) ?? []));
      if (!certain && company) likelyHeadings.push({ company, lines: [at] });
      for (const row of titles) companies.delete(row);
      columns = found;
      continue;
    }
    if (!company) continue;
    const repeated = likelyHeadings.find((heading) => identityOf(heading.company) === identityOf(company));
    if (repeated) {
      repeated.lines.push(at);
      continue;
    }
    const identity = identityOf(company);
    const existing = companies.get(identity);
    if (existing) {
      existing.lines.push(at);
      continue;
    }
    companies.set(identity, { company, lines: [at] });
    if (isRow) rowsAbove.push(identity);
  }
  return { companies: [...companies.values()], likelyHeadings };
}

const linesOf = (text: string): string[] => joinMultilineCells(text).split(/\r?\n/);

export interface CompanyList {
  companies: readonly BackgroundCheckCompanyInput[];
  /** Rows above them that are probably headings. The user decides, since a check of a heading would be charged too. */
  likelyHeadings: readonly BackgroundCheckCompanyInput[];
}

const toCompany = ({ company }: ParsedCompany) => company;
/** Parses a text with one company per line, without duplicates. */
export function readCompanyList(text: string): CompanyList {
  const { companies, likelyHeadings } = readLines(linesOf(text));
  return { companies: companies.map(toCompany), likelyHeadings: likelyHeadings.map(toCompany) };
}

/** Removes the lines of some companies; returns an empty text if no company remains. */
export function removeCompanies(
  text: string,
  isRemoved: (company: BackgroundCheckCompanyInput) => boolean,
): string {
  const lines = linesOf(text);
  const { companies, likelyHeadings } = readLines(lines);
  const removed = [...likelyHeadings, ...companies].filter(({ company }) => isRemoved(company));
  if (!removed.length) return text;
  if (companies.every((company) => removed.includes(company))) return '';
  const removedLines = new Set(removed.flatMap((entry) => entry.lines));
  return lines.filter((_, index) => !removedLines.has(index)).join('\n');
}
