import type { BackgroundCheckCompanyInput } from '../types';
import { joinedCells, nameColumnIn, parseCopiedRow, withoutMarkdown } from './copied-table';
import { parseCompanyLine } from './company-line';

/** Tables have a row for each person of a company, and one address of the user's own in many rows. */
const identityOf = ({ company_name, domain, email, raw_row }: BackgroundCheckCompanyInput): string =>
  (raw_row ? `${company_name} ${domain ?? ''}` : (email ?? domain ?? company_name)).toLowerCase();

/** Above the headings of a table may stand its title, alone in its row. */
const MOST_TITLES = 2;

interface Found {
  company: BackgroundCheckCompanyInput;
  /** The lines that name it. */
  lines: number[];
}

function readLines(lines: readonly string[]): Found[] {
  const found = new Map<string, Found>();
  const above: string[] = [];
  let nameColumn: number | undefined;
  for (const [at, written] of lines.entries()) {
    const line = withoutMarkdown(written);
    const isAboveAll = !found.size && lines.slice(at + 1).some((next) => next.trim());
    const column = nameColumnIn(line, isAboveAll);
    if (column !== undefined) {
      const titles = above.filter((row) => !found.get(row)?.company.raw_row);
      if (nameColumn === undefined && above.length <= MOST_TITLES)
        titles.forEach((title) => found.delete(title));
      nameColumn = column;
      continue;
    }
    const isRow = line.includes('\t');
    const company = isRow ? parseCopiedRow(line, nameColumn) : parseCompanyLine(line);
    if (!company) continue;
    const identity = identityOf(company);
    const known = found.get(identity);
    if (known) {
      known.lines.push(at);
      continue;
    }
    found.set(identity, { company, lines: [at] });
    if (isRow) above.push(identity);
  }
  return [...found.values()];
}

const linesOf = (text: string): string[] => joinedCells(text).split(/\r?\n/);

/** One company a line, each once. */
export const parseCompanyList = (text: string): BackgroundCheckCompanyInput[] =>
  readLines(linesOf(text)).map(({ company }) => company);

/** The text without the lines of some companies; empty when it names no others. */
export function removeCompanies(
  text: string,
  isRemoved: (company: BackgroundCheckCompanyInput) => boolean,
): string {
  const lines = linesOf(text);
  const found = readLines(lines);
  const removed = found.filter(({ company }) => isRemoved(company));
  if (!removed.length) return text;
  if (removed.length === found.length) return '';
  const gone = new Set(removed.flatMap((entry) => entry.lines));
  return lines.filter((_, at) => !gone.has(at)).join('\n');
}
