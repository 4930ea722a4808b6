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

interface ParsedCompany {
  company: BackgroundCheckCompanyInput;
  /** The line numbers that contain it. */
  lines: number[];
  /** It comes from a row of a table. */
  isRow: boolean;
}

interface ParsedList {
  companies: ParsedCompany[];
  /** Rows that are probably headings, or titles above them, but may be companies. */
  likelyHeadings: ParsedCompany[];
}

/** The maximum number of title rows above the headings of a table. */
const MAX_TITLES = 2;
/** Returns the rows at the end that are titles if headings follow. */
function findTitles(companies: readonly ParsedCompany[]): readonly ParsedCompany[] {
  const last = companies.slice(-MAX_TITLES - 1);
  const rows = last.slice(last.findLastIndex(({ isRow }) => !isRow) + 1);
  const haveOneCell = rows.every(({ company }) => !company.raw_row);
  return rows.length <= MAX_TITLES && haveOneCell ? rows : [];
}

const hasSeveralCells = (line: string): boolean => /[^\t]\t+[^\t]/.test(line);

function readLines(texts: readonly string[]): ParsedList {
  const lines = withTabs(texts.map(withoutMarkdown));
  const companies: ParsedCompany[] = [];
  const likelyHeadings: ParsedCompany[] = [];
  /** Companies and likely headings by identity. */
  const known = new Map<string, ParsedCompany>();
  let columns: Columns | undefined;
  for (const [at, line] of lines.entries()) {
    const titles = columns ? [] : findTitles(companies);
    const isAnotherTitle = titles.length > 0 && !hasSeveralCells(line);
    const hasOnlyTitlesAbove = companies.length === titles.length;
    // Further down, an unclear row is a company rather than a heading, whatever follows it.
    const canBeUnclearHeading = !columns && hasOnlyTitlesAbove && !isAnotherTitle;
    const linesBelow = canBeUnclearHeading ? lines.slice(at + 1).filter((next) => next.trim()) : [];
    const certainColumns = columnsIn(line, linesBelow);
    if (certainColumns) {
      columns = certainColumns;
      companies.length -= titles.length;
      for (const { company } of titles) known.delete(identityOf(company));
      continue;
    }
    const isRow = line.includes('\t');
    const company = isRow ? parseCopiedRow(line, columns) : parseCompanyLine(line);
    const likelyColumns = likelyColumnsIn(line, linesBelow);
    columns ??= likelyColumns;
    if (!company) continue;
    const repeated = known.get(identityOf(company));
    if (repeated) {
      repeated.lines.push(at);
      continue;
    }
    const parsed = { company, lines: [at], isRow };
    known.set(identityOf(company), parsed);
    companies.push(parsed);
    // So far, `companies` contains only this row and the titles above it.
    if (likelyColumns) likelyHeadings.push(...companies.splice(0));
  }
  return { companies, likelyHeadings };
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
