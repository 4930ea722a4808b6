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
    .split(/[,，、;；]/)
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
  // An address or number next to a contact's name belongs to the contact, whatever the column is called.
  const [address] = contact_email ? findAddresses(contact_email) : name ? addresses : [];
  const phone = contact_phone ?? (name && texts.phone);
  const contact = {
    ...(name && { name }),
    ...(contact_title && { title: contact_title }),
    ...(address && { email: address }),
    ...(phone && { phone }),
  };
  return {
    ...texts,
    ...(domain && { domain }),
    ...(country_code && { country_code: findCountryCode(country_code) ?? country_code.toUpperCase() }),
    ...(addresses.length && { email_addresses: addresses }),
    ...(key_words && { key_words: splitList(key_words) }),
    ...((name || address) && { key_contacts: [contact] }),
  };
}

/** Notations for "none". */
const NOTHING = /^(?:无|没有|暂无|n\/?a|[-—/]+)$/i;
export const isEmptyCell = (cell: string): boolean => !cell || NOTHING.test(cell);

/** The column of a numbered contact: "职位 2" and "电话 2" belong to the second one. */
function numberedColumnOf(heading: string): { name: Column; number: string } | undefined {
  const [, base = '', number = ''] = /^(.*\D)(\d+)\s*$/s.exec(heading) ?? [];
  const name = columnOf(base);
  if (name === 'phone') return { name: 'contact_phone', number };
  return name === 'email_addresses' || name?.startsWith('contact_') ? { name, number } : undefined;
}

function companiesIn(table: Table): Company[] {
  const headingIndex = findHeadingRow(table, ['display_name', 'website_url', 'domain']);
  const columns = table[headingIndex]?.map((heading) => columnOf(heading) ?? numberedColumnOf(heading)) ?? [];
  return table.slice(headingIndex + 1).flatMap((row) => {
    if (isTotalRow(row) || isRepeated(row, table[headingIndex] ?? [])) return [];
    const cells: Cells = {};
    const others = new Map<string, Cells>();
    for (const [index, column] of columns.entries()) {
      const value = joinLines(row[index]?.trim() ?? '');
      if (!column || isEmptyCell(value)) continue;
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

/** Merges rows of the same company: the first value wins, contacts and addresses are collected. */
function mergeCompanies(first: Company, next: Company): Company {
  const known = first.key_contacts ?? [];
  const isNew = ({ name, email }: (typeof known)[number]) =>
    !known.some((one) => one.name === name && one.email === email);
  const people = [...known, ...(next.key_contacts ?? []).filter(isNew)];
  const addresses = new Set([...(first.email_addresses ?? []), ...(next.email_addresses ?? [])]);
  return {
    ...next,
    ...first,
    ...(people.length && { key_contacts: people }),
    ...(addresses.size && { email_addresses: [...addresses] }),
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
