import type { ProspectImportCompany } from '@/prospects/data/import-job';
import { joinLines, isTotalRow, toSimplified } from '@/prospects/data/table-cells';
import type { Table } from './cells';

/** A company read from a file. The client receives it and sends it back unchanged. */
export interface ImportRow extends ProspectImportCompany {
  /** Identifies the row in later requests. */
  row_no: number;
}

/** Known column headings, without blanks and punctuation. */
const HEADINGS = {
  display_name:
    'displayname company name customer client clientname buyer buyername importer importername account accountname organization organizationname 公司 公司名 企业 客户 名称 全称 买家 买家名称 采购商',
  website_url: 'websiteurl website url web homepage site 官网 网站 网址 官方网站 主页',
  domain: 'domain 域名',
  prospect_type: 'prospecttype type 客户类型 类型',
  country_code: 'countrycode country region countryregion 国家 所在国家 国别 国家地区 国家或地区 地区',
  industry: 'industry sector 行业 所属行业',
  employees: 'employees size headcount 员工数 员工人数 人数 规模 公司规模',
  location: 'location address city 地址 公司地址 详细地址 城市 所在地',
  phone:
    'phone tel telephone phonenumber phoneno telno mobile 电话 手机电话 公司电话 联系电话 电话号码 手机 手机号 手机号码 联系人电话 联系人手机号',
  email_addresses:
    'emailaddresses emailaddress email emails mail 邮箱 公司邮箱 电子邮箱 邮箱地址 邮件 电邮 电子邮件',
  key_words: 'keywords products tags 关键词 产品 主营产品',
  facebook: 'facebook',
  linkedin: 'linkedin linkedinurl 领英',
  instagram: 'instagram',
  whatsapp: 'whatsapp',
  description: 'description about notes remark remarks 简介 公司简介 描述 公司描述 备注',
  contact_name: 'contact contactname contactperson keycontact 联系人 联系人姓名 姓名 关键联系人',
  first_name: 'firstname givenname',
  last_name: 'lastname surname familyname',
  contact_title: 'title position jobtitle 职位 职务 职称',
  contact_email: 'contactemail 联系人邮箱',
} as const;
export type Column = keyof typeof HEADINGS;
const COLUMNS = new Map<string, Column>(
  Object.entries(HEADINGS).flatMap(([column, words]) =>
    words.split(' ').map((word): [string, Column] => [word, column as Column]),
  ),
);
const lookUpColumn = (words: string): Column | undefined => {
  const letters = toSimplified(words.replaceAll(/[^\p{L}\d]/gu, ''));
  // A prefix that only names the company or customer is ignored: "公司网址", "客户邮箱".
  return COLUMNS.get(letters) ?? COLUMNS.get(letters.replace(/^(?:公司|企业|客户|company|customer)/, ''));
};

/** The column for a heading, including headings with a remark or in two languages: "公司名称（英文） Company". */
export function columnOf(heading: string): Column | undefined {
  const words = heading.toLowerCase();
  const plain = words.replaceAll(/\(.*?\)|（.*?）/g, '');
  const [chinese, foreign] = [/[^\p{sc=Han}\d]/gu, /\p{sc=Han}/gu].map((other) =>
    lookUpColumn(plain.replaceAll(other, '')),
  );
  return lookUpColumn(words) ?? lookUpColumn(plain) ?? (foreign && chinese);
}

/** Number of rows searched for headings; titles and empty lines may precede them. */
const HEADING_ROWS = 10;

/**
 * The index of the heading row: the row with most known columns, among those that contain one of `named`.
 * Titles and column groups above it match fewer columns.
 */
export function findHeadingRow(table: Table, named: readonly Column[]): number {
  let [best, most] = [-1, 0];
  for (const [index, row] of table.slice(0, HEADING_ROWS).entries()) {
    const columns = new Set(row.flatMap((cell) => columnOf(cell) ?? []));
    if (columns.size <= most || !named.some((column) => columns.has(column))) continue;
    [best, most] = [index, columns.size];
  }
  return best;
}

const LANGUAGES = ['zh-CN', 'zh-TW', 'en'].flatMap((language) =>
  (['long', 'short'] as const).map((style) => new Intl.DisplayNames(language, { type: 'region', style })),
);
const LETTERS = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ');
let codes: Map<string, string> | undefined;
/** Replaces outdated country codes and "UK". */
const currentCode = (code: string) => new Intl.Locale(`und-${code}`).region ?? code;
/** Common short or former names of countries. */
const SHORT_NAMES: Readonly<Record<string, string>> = {
  usa: 'US',
  uk: 'GB',
  england: 'GB',
  uae: 'AE',
  阿联酋: 'AE',
  沙特: 'SA',
  korea: 'KR',
  holland: 'NL',
  turkey: 'TR',
  'czech republic': 'CZ',
  brasil: 'BR',
};
/** Converts a country code or name, in Chinese or English, to a code. */
function countryCode(written: string): string {
  codes ??= new Map(
    LETTERS.flatMap((first) => LETTERS.map((second) => first + second)).flatMap((code) =>
      LANGUAGES.map((names): [string, string] => [(names.of(code) ?? code).toLowerCase(), currentCode(code)]),
    ),
  );
  const name = written.toLowerCase().replace(/^中国(?=(?:香港|澳门|台湾)$)/, '');
  return SHORT_NAMES[name.replaceAll('.', '')] ?? codes.get(name) ?? written.toUpperCase();
}

/** Sites on which many companies have a page; their domain does not identify a company. */
const SHARED_SITES = /(?:^|\.)(?:facebook|instagram|linkedin|tiktok|twitter|x)\.com$/;

/** The domain of a company's own site; '' for pages on shared sites. */
export function domainOf(address: string): string {
  const domain = address
    .trim()
    .toLowerCase()
    .replace(/^https?:\/\//, '')
    .replace(/^www\./, '')
    .replace(/[/?#:].*$/, '');
  return domain.includes('.') && !SHARED_SITES.test(domain) ? domain : '';
}

/** Domains on which the list has pages of several companies, such as directories and marketplaces. */
export function sharedDomains(
  companies: readonly (readonly [name: string | undefined, address: string | undefined])[],
): ReadonlySet<string> {
  const pagesByDomain = new Map<string, { names: Set<string>; pages: Set<string> }>();
  for (const [name, address] of companies) {
    const domain = domainOf(address ?? '');
    if (!name || !address || !domain) continue;
    const existing = pagesByDomain.get(domain) ?? { names: new Set(), pages: new Set() };
    pagesByDomain.set(domain, existing);
    existing.names.add(name.trim().toLowerCase());
    existing.pages.add(address.trim());
  }
  return new Set(
    [...pagesByDomain].flatMap(([domain, { names, pages }]) =>
      Math.min(names.size, pages.size) > 2 ? domain : [],
    ),
  );
}

const splitList = (text: string) =>
  text
    .split(/[,，、;；\n]/)
    .map((part) => part.trim())
    .filter(Boolean);

/** Extracts all mail addresses, in any notation: "Ann <ann@a.example> / bob@a.example". */
export const findAddresses = (text = ''): string[] =>
  text.match(/[^\s,;/|<>()，；、（）:：]+@[^\s,;/|<>()，；、（）]+/g) ?? [];

type Cells = Partial<Record<Column, string>>;

function readRow(cells: Cells): Omit<ImportRow, 'row_no'> {
  const { first_name, last_name, contact_title, contact_email, email_addresses, ...others } = cells;
  const { contact_name = [first_name, last_name].filter(Boolean).join(' '), ...about } = others;
  const { key_words, country_code, ...texts } = about;
  const domain = domainOf(texts.domain || texts.website_url || '');
  const addresses = findAddresses(email_addresses);
  // An address next to a contact's name belongs to the contact, whatever the column is called.
  const [address] = contact_email ? findAddresses(contact_email) : contact_name ? addresses : [];
  const person = {
    ...(contact_name && { name: contact_name }),
    ...(contact_title && { title: contact_title }),
    ...(address && { email: address }),
  };
  return {
    ...texts,
    ...(domain && { domain }),
    ...(country_code && { country_code: countryCode(country_code) }),
    ...(addresses.length && { email_addresses: addresses }),
    ...(key_words && { key_words: splitList(key_words) }),
    ...((contact_name || address) && { key_contacts: [person] }),
  };
}

/** Whether a row repeats the headings, as printed lists do on every page. */
export const isRepeated = (row: Table[number], headings: Table[number]): boolean =>
  row.every((cell, index) => !cell || cell === headings[index]);

/**
 * Notations for "none". Also numbers such as "8.6138E+12", to which spreadsheet programs shorten long numbers
 * in CSV files.
 */
const NOTHING = /^(?:无|没有|暂无|n\/?a|[-—/]+|\d(?:\.\d+)?E\+\d+)$/i;
export const isEmptyCell = (cell: string): boolean => !cell || NOTHING.test(cell);

/** Excludes texts such as "在建", and personal LinkedIn pages, which LinkedIn exports beside the company. */
const isSite = (text: string): boolean => text.includes('.') && !/linkedin\.com\/in\//i.test(text);

/** The column of a further contact: "职位 2" belongs to the second one. */
function furtherContact(heading: string) {
  const [, base = '', number = ''] = /^(.*\D)(\d+)\s*$/s.exec(heading) ?? [];
  const name = columnOf(base);
  return name?.startsWith('contact_') ? { name, number } : undefined;
}

const MULTILINE: ReadonlySet<unknown> = new Set<Column>(['description', 'key_words', 'phone']);

function companiesIn(table: Table): Omit<ImportRow, 'row_no'>[] {
  const headingIndex = findHeadingRow(table, ['display_name', 'website_url', 'domain']);
  const columns = table[headingIndex]?.map((heading) => columnOf(heading) ?? furtherContact(heading)) ?? [];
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

type Company = Omit<ImportRow, 'row_no'>;

/** Merges rows of the same company: the first value wins, contacts and addresses are collected. */
function mergeCompanies(first: Company, next: Company): Company {
  const people = [...(first.key_contacts ?? []), ...(next.key_contacts ?? [])];
  const addresses = new Set([...(first.email_addresses ?? []), ...(next.email_addresses ?? [])]);
  return {
    ...next,
    ...first,
    ...(people.length && {
      key_contacts: [...new Map(people.map((one) => [one.email ?? one.name, one])).values()],
    }),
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
