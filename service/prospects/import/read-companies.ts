import { columnOf, type Column } from '@/prospects/data/column-headings';
import { findCountryCode } from '@/prospects/data/country-code';
import type { ProspectImportCompany } from '@/prospects/data/import-job';
import { joinLines, isTotalRow } from '@/prospects/data/table-cells';
import type { Table } from './cells';
import { domainOf, sharedDomains } from './company-domain';
import { findHeadingRow, isRepeated } from './headings';

/** A company read from a file. The client receives it and sends it back unchanged. */
export interface ImportRow extends ProspectImportCompany {
  /** Identifies the row in later requests. */
  row_no: number;
}

type Company = Omit<ImportRow, 'row_no'>;

const splitList = (text: string) =>
  text
    .split(/[,，、;；\n]/)
    .map((part) => part.trim())
    .filter(Boolean);

/** Extracts all mail addresses, in any notation: "Ann <ann@a.example> / bob@a.example". */
export const findAddresses = (text = ''): string[] =>
  text.match(/[^\s,;/|<>()，；、（）:：]+@[^\s,;/|<>()，；、（）]+/g) ?? [];

type Cells = Partial<Record<Column, string>>;

function readRow(cells: Cells): Company {
  const { first_name, last_name, contact_name, contact_title, contact_email, contact_phone, ...company } =
    cells;
  const { country_code, email_addresses, key_words, ...texts } = company;
  const domain = domainOf(cells.domain || cells.website_url || '');
  const addresses = findAddresses(email_addresses);
  const name = contact_name ?? [first_name, last_name].filter(Boolean).join(' ');
  // An address next to a contact's name belongs to the contact, whatever the column is called.
  const [address] = contact_email ? findAddresses(contact_email) : name ? addresses : [];
  const contact = {
    ...(name && { name }),
    ...(contact_title && { title: contact_title }),
    ...(address && { email: address }),
    ...(contact_phone && { phone: contact_phone }),
  };
  const phone = texts.phone ?? contact_phone;
  return {
    ...texts,
    ...(phone && { phone }),
    ...(domain && { domain }),
    ...(country_code && { country_code: findCountryCode(country_code) ?? country_code.toUpperCase() }),
    ...(addresses.length && { email_addresses: addresses }),
    ...(key_words && { key_words: splitList(key_words) }),
    ...((name || address) && { key_contacts: [contact] }),
  };
}

/** Notations for "none". Also numbers such as "8.6138E+12", to which spreadsheet programs shorten long numbers in CSV files. */
const NOTHING = /^(?:无|没有|暂无|n\/?a|[-—/]+|\d(?:\.\d+)?E\+\d+)$/i;
export const isEmptyCell = (cell: string): boolean => !cell || NOTHING.test(cell);

/** Excludes texts such as "在建", and personal LinkedIn pages, which LinkedIn exports beside the company. */
const isSite = (text: string): boolean => text.includes('.') && !/linkedin\.com\/in\//i.test(text);

const MOBILE = /手[机機]|mobile/i;
/** Like `columnOf`, but a mobile number belongs to the contact, not to the company. */
function importColumnOf(heading: string): Column | undefined {
  const column = columnOf(heading);
  return column === 'phone' && MOBILE.test(heading) ? 'contact_phone' : column;
}

/** The column of a numbered contact: "职位 2" and "电话 2" belong to the second one. */
function numberedColumnOf(heading: string): { name: Column; number: string } | undefined {
  const [, base = '', number = ''] = /^(.*\D)(\d+)\s*$/s.exec(heading) ?? [];
  const name = columnOf(base);
  if (name === 'phone') return { name: 'contact_phone', number };
  return name === 'email_addresses' || name?.startsWith('contact_') ? { name, number } : undefined;
}

/** In customs lists each row names both parties; only the buyer is a customer. */
const BUYER = /进口商|买家|客户|收货人|采购商|importer|consignee|buyer|customer/i;
const SELLER = /出口商|供应商|发货人|exporter|supplier|shipper|seller/i;
const withoutSellers = (headings: readonly string[]): string[] =>
  headings.some((heading) => BUYER.test(heading) && columnOf(heading) === 'display_name')
    ? headings.map((heading) => (SELLER.test(heading) && !BUYER.test(heading) ? '' : heading))
    : [...headings];

const MULTILINE: ReadonlySet<unknown> = new Set<Column>(['description', 'key_words', 'phone']);

function companiesIn(table: Table): Company[] {
  const headingIndex = findHeadingRow(table, ['display_name', 'website_url', 'domain']);
  const columns = withoutSellers(table[headingIndex] ?? []).map(
    (heading) => importColumnOf(heading) ?? numberedColumnOf(heading),
  );
  return table.slice(headingIndex + 1).flatMap((row) => {
    if (isTotalRow(row) || isRepeated(row, table[headingIndex] ?? [])) return [];
    const cells: Cells = {};
    const others = new Map<string, Cells>();
    for (const [index, column] of columns.entries()) {
      const cell = row[index]?.trim() ?? '';
      const value = MULTILINE.has(column) ? cell : joinLines(cell);
      if (!column || isEmptyCell(value) || (column === 'website_url' && !isSite(value))) continue;
      if (typeof column === 'string') cells[column] ??= value;
      else others.set(column.number, { ...others.get(column.number), [column.name]: value });
    }
    const { display_name, website_url, domain } = cells;
    if (!display_name && !website_url && !domain) return [];
    const company = { display_name, website_url, domain };
    return [cells, ...[...others.values()].map((person) => ({ ...company, ...person }))].map(readRow);
  });
}

/** Two companies with the same key are the same: by domain, else by name. */
export const sameKey = ({ domain, display_name }: { domain?: string; display_name?: string }): string =>
  domain || (display_name ?? '').trim().toLowerCase();

/** Merges values with the same key, ignoring case; the first one wins. */
function mergeBy<Value>(
  values: readonly Value[],
  keyOf: (value: Value) => string | undefined,
  merge: (first: Value, next: Value) => Value,
): Value[] {
  const merged = new Map<string | undefined, Value>();
  for (const value of values) {
    const key = keyOf(value)?.toLowerCase();
    const first = merged.get(key);
    merged.set(key, first === undefined ? value : merge(first, value));
  }
  return [...merged.values()];
}

/** Merges rows of the same company: the first value wins, contacts and addresses are collected. */
function mergeCompanies(first: Company, next: Company): Company {
  // A company has one phone number. A further one is that of the contact in its row.
  const phone = first.phone && next.phone !== first.phone ? next.phone : undefined;
  const people = mergeBy(
    [
      ...(first.key_contacts ?? []),
      ...(next.key_contacts ?? []).map((one) => ({ ...(phone && { phone }), ...one })),
    ],
    ({ email, name }) => email ?? name,
    (known, again) => ({ ...again, ...known }),
  );
  const addresses = mergeBy(
    [...(first.email_addresses ?? []), ...(next.email_addresses ?? [])],
    (address) => address,
    (known) => known,
  );
  return {
    ...next,
    ...first,
    ...(people.length && { key_contacts: people }),
    ...(addresses.length && { email_addresses: addresses }),
  };
}

/** Reads the companies from all sheets of a file, without duplicates. */
export function readCompanies(tables: readonly Table[]): ImportRow[] {
  const companiesByKey = new Map<string, Company>();
  const all = tables.filter((table) => table.length).flatMap(companiesIn);
  const shared = sharedDomains(all.map(({ display_name, website_url }) => [display_name, website_url]));
  for (const { domain = '', ...rest } of all) {
    const company = domain && !shared.has(domain) ? { ...rest, domain } : rest;
    const key = sameKey(company) || (company.website_url ?? '');
    const existing = companiesByKey.get(key);
    companiesByKey.set(key, existing ? mergeCompanies(existing, company) : company);
  }
  return [...companiesByKey.values()].map((company, index) => {
    // Lists of web sites may have no company names.
    const display_name = company.display_name ?? company.domain ?? company.website_url;
    return { row_no: index + 1, ...company, ...(display_name && { display_name }) };
  });
}
