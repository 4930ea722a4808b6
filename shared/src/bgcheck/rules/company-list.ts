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
  /** It is probably a heading, or a title above headings, but may be a company. */
  isLikelyHeading: boolean;
}

const MAX_TITLES = 2;
/**
 * Returns the last rows if they are titles should the next line have headings: up to two rows with one cell, such as
 * "广交会名单". Until the headings are found, titles count as companies.
 */
function findTitles(found: readonly ParsedCompany[]): readonly ParsedCompany[] {
  const last = found.slice(-MAX_TITLES - 1);
  const rows = last.slice(last.findLastIndex(({ isRow }) => !isRow) + 1);
  const haveOneCell = rows.every(({ company }) => !company.raw_row);
  return rows.length <= MAX_TITLES && haveOneCell ? rows : [];
}

const hasSeveralCells = (line: string): boolean => /[^\t]\t+[^\t]/.test(line);

/** The companies found so far, without duplicates. */
class FoundCompanies {
  readonly all: ParsedCompany[] = [];
  readonly #byIdentity = new Map<string, ParsedCompany>();

  add(company: BackgroundCheckCompanyInput, line: number, isRow: boolean): void {
    const identity = identityOf(company);
    const known = this.#byIdentity.get(identity);
    if (known) {
      known.lines.push(line);
      return;
    }
    const added = { company, lines: [line], isRow, isLikelyHeading: false };
    this.#byIdentity.set(identity, added);
    this.all.push(added);
  }
  removeLast(count: number): void {
    for (const { company } of this.all.splice(this.all.length - count))
      this.#byIdentity.delete(identityOf(company));
  }
}

interface Headings {
  columns: Columns;
  /** Otherwise the row may also be a company. */
  areCertain: boolean;
}
function findHeadings(line: string, linesBelow: readonly string[]): Headings | undefined {
  const columns = columnsIn(line, linesBelow);
  if (columns) return { columns, areCertain: true };
  const likelyColumns = likelyColumnsIn(line, linesBelow);
  return likelyColumns && { columns: likelyColumns, areCertain: false };
}

function readLines(texts: readonly string[]): readonly ParsedCompany[] {
  const lines = withTabs(texts.map(withoutMarkdown));
  const found = new FoundCompanies();
  /** Known below the headings of a table. */
  let columns: Columns | undefined;
  for (const [at, line] of lines.entries()) {
    const titles = columns ? [] : findTitles(found.all);
    const isAnotherTitle = titles.length > 0 && !hasSeveralCells(line);
    const isAtTop = !columns && found.all.length === titles.length;
    // At the top, unclear headings are recognized by the lines below them. Further down, only clear ones count.
    const linesBelow = isAtTop && !isAnotherTitle ? lines.slice(at + 1).filter((next) => next.trim()) : [];
    const headings = findHeadings(line, linesBelow);
    if (headings?.areCertain) {
      found.removeLast(titles.length);
      columns = headings.columns;
      continue;
    }
    const isRow = line.includes('\t');
    const company = isRow ? parseCopiedRow(line, columns) : parseCompanyLine(line);
    columns ??= headings?.columns;
    if (!company) continue;
    found.add(company, at, isRow);
    // The line probably has headings, so what was found above it are its titles.
    if (headings) for (const entry of found.all) entry.isLikelyHeading = true;
  }
  return found.all;
}

const linesOf = (text: string): string[] => joinMultilineCells(text).split(/\r?\n/);

interface CompanyList {
  companies: readonly BackgroundCheckCompanyInput[];
  /** Rows above them that are probably headings. The user decides, since a check of a heading would be charged too. */
  likelyHeadings: readonly BackgroundCheckCompanyInput[];
}

const companiesOf = (entries: readonly ParsedCompany[]) => entries.map(({ company }) => company);
/** Parses a text with one company per line, without duplicates. */
export function readCompanyList(text: string): CompanyList {
  const found = readLines(linesOf(text));
  return {
    companies: companiesOf(found.filter(({ isLikelyHeading }) => !isLikelyHeading)),
    likelyHeadings: companiesOf(found.filter(({ isLikelyHeading }) => isLikelyHeading)),
  };
}

/** Removes the lines of some companies; returns an empty text if no company remains. */
export function removeCompanies(
  text: string,
  isRemoved: (company: BackgroundCheckCompanyInput) => boolean,
): string {
  const lines = linesOf(text);
  const found = readLines(lines);
  const removed = found.filter(({ company }) => isRemoved(company));
  if (!removed.length) return text;
  if (found.every((entry) => entry.isLikelyHeading || removed.includes(entry))) return '';
  const removedLines = new Set(removed.flatMap((entry) => entry.lines));
  return lines.filter((_, index) => !removedLines.has(index)).join('\n');
}
