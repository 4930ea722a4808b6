import type { BackgroundCheckSheetRow } from '@/bgcheck/types';
import { inOneLine, isSum } from '@/prospects/data/table-cells';
import { DAY } from '../core/clock';
import type { World } from '../core/world';
import {
  addressesIn,
  columnOf,
  domainOf,
  headingsIn,
  isNothing,
  isRepeated,
  sharedDomains,
  type Column,
} from '../prospects/import/recognise';
import type { Table } from '../prospects/import/tables';
import type { SheetUpload } from './records';

/** The most rows that can be submitted at once. */
const SUBMIT_LIMIT = 50;
const KEPT = DAY;

/** Which columns tell what; anything else goes by its own heading. */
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
const fieldOf = (heading: string): string => FIELDS[columnOf(heading) ?? 'location'] ?? heading.trim();

/** Where no headings are, the cells themselves tell what they are. */
function guess(cell: string, taken: Record<string, string>): string {
  if (/^\S+@\S+\.\S+$/.test(cell)) return 'email';
  if (/^(https?:\/\/)?([\w-]+\.)+[a-z]{2,}(\/\S*)?$/i.test(cell)) return 'domain';
  return taken['company_name'] ? 'note' : 'company_name';
}

const headingsOf = (table: Table): number =>
  headingsIn(table, ['display_name', 'website_url', 'domain', 'email_addresses']);

/** The sheets with companies, or whatever else is written there: a cover or the persons may stand before them. */
export function listsIn(tables: readonly Table[]): Table[] {
  const written = tables.filter((table) => table.some((row) => row.some((cell) => cell.trim())));
  const named = written.filter((table) => headingsIn(table, ['display_name']) >= 0);
  const lists = named.length ? named : written.filter((table) => headingsOf(table) >= 0);
  return lists.length ? lists : written.slice(0, 1);
}

/** The rows of a table with what they tell of a company. */
export function rowsOf(table: Table): BackgroundCheckSheetRow[] {
  const at = headingsOf(table);
  const fields = table[at]?.map(fieldOf);
  const [name, site] = ['company_name', 'domain'].map((field) => fields?.indexOf(field) ?? -1) as [
    number,
    number,
  ];
  const shared = sharedDomains(table.slice(at + 1).map((row) => [row[name], row[site]]));
  const seen = new Set<string>();
  return table.flatMap((row, index) => {
    const cells = row.map((cell) => cell.trim());
    if (!cells.some(Boolean) || isSum(cells)) return [];
    const likely_header = index <= at || (at >= 0 && isRepeated(row, table[at] ?? []));
    const told: Record<string, string> = {};
    // Headings say nothing of a company, and what stands above them neither.
    if (likely_header) told['company_name'] = cells.find(Boolean) ?? '';
    else
      cells.forEach((cell, column) => {
        if (!isNothing(cell)) told[fields?.[column] || guess(cell, told)] ??= cell;
      });
    const { company_name: given, domain: address = '', email: written = '', ...extra } = told;
    const [email = null] = addressesIn(written);
    const own = domainOf(address);
    const domain = own && !shared.has(own) ? own : null;
    // A site or an address tells enough to check whose it is.
    const company_name = (given && inOneLine(given)) ?? domain ?? email ?? '';
    const key = (domain ?? company_name).toLowerCase();
    const duplicate = !likely_header && Boolean(key) && seen.has(key);
    if (!likely_header) seen.add(key);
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

export const isKept = (world: World, { created_at }: SheetUpload): boolean =>
  world.clock.now() - Date.parse(created_at) < KEPT;

export function summaryOf({ id, file_name, created_at, rows, submitted }: SheetUpload) {
  const done = new Set(submitted);
  return {
    upload_id: id,
    file_name,
    remaining_count: rows.filter((row) => canSubmit(row) && !done.has(row.row_no)).length,
    expires_at: new Date(Date.parse(created_at) + KEPT).toISOString(),
  };
}

export function showUpload(upload: SheetUpload) {
  const { rows, submitted, other_lists: others = 0 } = upload;
  const count = (is: (row: BackgroundCheckSheetRow) => boolean) => rows.filter(is).length;
  const [nameless, repeated] = [count(({ valid }) => !valid), count(({ duplicate }) => duplicate)];
  return {
    ...summaryOf(upload),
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
