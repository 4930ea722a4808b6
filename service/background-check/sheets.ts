import { parseCompanyLine } from '@/bgcheck/rules/company-line';
import type { BackgroundCheckSheetRow } from '@/bgcheck/types';
import { columnOf, type Column } from '@/prospects/data/column-headings';
import { isTotalRow, joinLines } from '@/prospects/data/table-cells';
import { DAY, type World } from '../core';
import { domainOf } from '../prospects/import/company-domain';
import { findHeadingRow, isRepeated } from '../prospects/import/headings';
import { findAddresses, isEmptyCell } from '../prospects/import/read-companies';
import type { Table } from '../prospects/import/cells';
import type { SheetUpload } from './records';

/** Maximum number of rows that can be submitted at once. */
const SUBMIT_LIMIT = 50;
const UPLOAD_LIFETIME = DAY;

/** Maps recognised columns to fields; all others keep their own heading. */
const FIELDS: Partial<Record<Column, string>> = {
  display_name: 'company_name',
  domain: 'domain',
  website_url: 'domain',
  email_addresses: 'email',
  contact_email: 'email',
  country_code: 'country',
  industry: 'industry',
  contact_name: 'contact_name',
  contact_title: 'contact_title',
  phone: 'phone',
  description: 'note',
};
function fieldOf(heading: string): string {
  const column = columnOf(heading);
  return (column && FIELDS[column]) ?? heading.trim();
}

/** Guesses the field of a cell in a table without headings. */
function guessField(cell: string, known: Record<string, string>): string {
  const { email, domain } = parseCompanyLine(cell) ?? {};
  if (email) return 'email';
  if (domain) return 'domain';
  return known['company_name'] ? 'note' : 'company_name';
}

const headingRowOf = (table: Table): number =>
  findHeadingRow(table, ['display_name', 'website_url', 'domain', 'email_addresses']);

/** The sheets with names of companies, or else the first one with text. A file may start with a cover. */
export function listsIn(tables: readonly Table[]): Table[] {
  const nonEmpty = tables.filter((table) => table.some((row) => row.some((cell) => cell.trim())));
  const lists = nonEmpty.filter((table) => findHeadingRow(table, ['display_name']) >= 0);
  return lists.length ? lists : nonEmpty.slice(0, 1);
}

type Fields = Record<string, string>;

/** The cells of a row by field. Without headings, the fields are guessed. */
function readFields(cells: readonly string[], fields: readonly string[] | undefined): Fields {
  const values: Fields = {};
  for (const [column, cell] of cells.entries())
    if (!isEmptyCell(cell)) values[fields?.[column] || guessField(cell, values)] ??= cell;
  return values;
}

/** Converts a table into rows of company fields. */
export function rowsOf(table: Table): BackgroundCheckSheetRow[] {
  const headingIndex = headingRowOf(table);
  const fields = table[headingIndex]?.map(fieldOf);
  const seen = new Set<string>();
  return table.flatMap((row, index) => {
    const cells = row.map((cell) => cell.trim());
    if (!cells.some(Boolean)) return [];
    const likely_header =
      index <= headingIndex || isTotalRow(cells) || isRepeated(cells, table[headingIndex] ?? []);
    // Headings, and lines above them, are listed but not read as companies.
    const values: Fields = likely_header
      ? { company_name: cells.find(Boolean) ?? '' }
      : readFields(cells, fields);
    const { company_name: givenName, domain: address = '', email: addresses = '', ...extra } = values;
    const [email = null] = findAddresses(addresses);
    const domain = domainOf(address) || null;
    // A domain or mail address is enough to identify the company.
    const company_name = (givenName && joinLines(givenName)) ?? domain ?? email ?? '';
    const key = (domain ?? company_name).toLowerCase();
    const duplicate = !likely_header && Boolean(key) && seen.has(key);
    if (!likely_header) for (const known of [key, company_name.toLowerCase()]) seen.add(known);
    return [
      {
        row_no: index + 1,
        company_name,
        domain,
        email,
        raw_row: cells.filter(Boolean).join(' | '),
        valid: Boolean(company_name),
        duplicate,
        likely_header,
        extra,
      },
    ];
  });
}

const canSubmit = ({ valid, duplicate, likely_header }: BackgroundCheckSheetRow): boolean =>
  valid && !duplicate && !likely_header;

export const isAvailable = (world: World, { created_at }: SheetUpload): boolean =>
  world.clock.now() - Date.parse(created_at) < UPLOAD_LIFETIME;

export function toUploadSummary({ id, file_name, created_at, rows, submitted }: SheetUpload) {
  const done = new Set(submitted);
  return {
    upload_id: id,
    file_name,
    remaining_count: rows.filter((row) => canSubmit(row) && !done.has(row.row_no)).length,
    expires_at: new Date(Date.parse(created_at) + UPLOAD_LIFETIME).toISOString(),
  };
}

export function toUploadBody(upload: SheetUpload) {
  const { rows, submitted, other_lists: others = 0 } = upload;
  const count = (is: (row: BackgroundCheckSheetRow) => boolean) => rows.filter(is).length;
  const [nameless, repeated] = [count(({ valid }) => !valid), count(({ duplicate }) => duplicate)];
  return {
    ...toUploadSummary(upload),
    sheet_name: '',
    rows,
    warnings: [
      ...(others ? [`只读取了第一张名单，另外 ${others} 张工作表请单独上传`] : []),
      ...(nameless ? [`${nameless} 行缺少公司名`] : []),
      ...(repeated ? [`${repeated} 行与前面的公司重复`] : []),
    ],
    stats: { total: rows.length },
    submit_limit: SUBMIT_LIMIT,
    submitted_row_nos: submitted,
  };
}
