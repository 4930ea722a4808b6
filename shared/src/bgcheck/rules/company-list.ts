import type { BackgroundCheckCompanyInput } from '../types';
import { joinedCells, nameColumnIn, parseCopiedRow, withoutMarkdown } from './copied-table';
import { parseCompanyLine } from './company-line';

/** Tables have a row for each person of a company, and one address of the user's own in many rows. */
const identityOf = ({ company_name, domain, email, raw_row }: BackgroundCheckCompanyInput): string =>
  (raw_row ? `${company_name} ${domain ?? ''}` : (email ?? domain ?? company_name)).toLowerCase();

/** Above the headings of a table may stand its title, alone in its row. */
const MOST_TITLES = 2;

/** One company a line, each once. */
export function parseCompanyList(text: string): BackgroundCheckCompanyInput[] {
  const found = new Map<string, BackgroundCheckCompanyInput>();
  const above: string[] = [];
  let nameColumn: number | undefined;
  for (const line of joinedCells(text).split(/\r?\n/).map(withoutMarkdown)) {
    const column = nameColumnIn(line);
    if (column !== undefined) {
      const titles = above.filter((row) => !found.get(row)?.raw_row);
      if (nameColumn === undefined && above.length <= MOST_TITLES)
        titles.forEach((title) => found.delete(title));
      nameColumn = column;
      continue;
    }
    const isRow = line.includes('\t');
    const company = isRow ? parseCopiedRow(line, nameColumn) : parseCompanyLine(line);
    if (!company) continue;
    const identity = identityOf(company);
    if (found.has(identity)) continue;
    found.set(identity, company);
    if (isRow) above.push(identity);
  }
  return [...found.values()];
}
