import type { ProspectImportCompany } from '@/prospects/data/import-job';
import { inOneLine, isSum, simplified } from '@/prospects/data/table-cells';
import type { Table } from './tables';

/** A company as a file tells it. It travels to the client and comes back unchanged. */
export interface ImportRow extends ProspectImportCompany {
  /** By which it is known again. */
  row_no: number;
}

/** What people write above a column, without blanks and signs. */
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
const columnNamed = (words: string): Column | undefined => {
  const letters = simplified(words.replaceAll(/[^\p{L}\d]/gu, ''));
  // "公司网址", "客户邮箱": whose it is says nothing new.
  return COLUMNS.get(letters) ?? COLUMNS.get(letters.replace(/^(?:公司|企业|客户|company|customer)/, ''));
};

/** What a heading says that stands above a column, also one with a remark or in two languages: "公司名称（英文） Company". */
export function columnOf(heading: string): Column | undefined {
  const words = heading.toLowerCase();
  const plain = words.replaceAll(/\(.*?\)|（.*?）/g, '');
  const [chinese, foreign] = [/[^\p{sc=Han}\d]/gu, /\p{sc=Han}/gu].map((other) =>
    columnNamed(plain.replaceAll(other, '')),
  );
  return columnNamed(words) ?? columnNamed(plain) ?? (foreign && chinese);
}

/** Titles and empty lines may stand above the headings. */
const HEADING_ROWS = 10;

/**
 * Where the headings are, if one of them is `named`: the row that tells most. A title such as "客户" or groups of columns may
 * stand above it.
 */
export function headingsIn(table: Table, named: readonly Column[]): number {
  let [best, most] = [-1, 0];
  for (const [at, row] of table.slice(0, HEADING_ROWS).entries()) {
    const columns = new Set(row.flatMap((cell) => columnOf(cell) ?? []));
    if (columns.size <= most || !named.some((column) => columns.has(column))) continue;
    [best, most] = [at, columns.size];
  }
  return best;
}

const LANGUAGES = ['zh-CN', 'zh-TW', 'en'].flatMap((language) =>
  (['long', 'short'] as const).map((style) => new Intl.DisplayNames(language, { type: 'region', style })),
);
const LETTERS = Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ');
let codes: Map<string, string> | undefined;
/** "UK" and codes of countries that are no more have others by now. */
const currentCode = (code: string) => new Intl.Locale(`und-${code}`).region ?? code;
/** How people shorten them, or still call them. */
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
/** Countries come as a code or by name, in either language. */
function countryCode(written: string): string {
  codes ??= new Map(
    LETTERS.flatMap((first) => LETTERS.map((second) => first + second)).flatMap((code) =>
      LANGUAGES.map((names): [string, string] => [(names.of(code) ?? code).toLowerCase(), currentCode(code)]),
    ),
  );
  const name = written.toLowerCase().replace(/^中国(?=(?:香港|澳门|台湾)$)/, '');
  return SHORT_NAMES[name.replaceAll('.', '')] ?? codes.get(name) ?? written.toUpperCase();
}

/** Many companies have a page there: it tells them apart, its domain does not. */
const SHARED_SITES = /(?:^|\.)(?:facebook|instagram|linkedin|tiktok|twitter|x)\.com$/;

/** The domain of a company's own site; '' for a page among others. */
export function domainOf(address: string): string {
  const domain = address
    .trim()
    .toLowerCase()
    .replace(/^https?:\/\//, '')
    .replace(/^www\./, '')
    .replace(/[/?#:].*$/, '');
  return domain.includes('.') && !SHARED_SITES.test(domain) ? domain : '';
}

/** Where the list has pages of several companies, as in a directory or on a market place. */
export function sharedDomains(
  companies: readonly (readonly [name: string | undefined, address: string | undefined])[],
): ReadonlySet<string> {
  const found = new Map<string, { names: Set<string>; pages: Set<string> }>();
  for (const [name, address] of companies) {
    const domain = domainOf(address ?? '');
    if (!name || !address || !domain) continue;
    const known = found.get(domain) ?? { names: new Set(), pages: new Set() };
    found.set(domain, known);
    known.names.add(name.trim().toLowerCase());
    known.pages.add(address.trim());
  }
  return new Set(
    [...found].flatMap(([domain, { names, pages }]) => (Math.min(names.size, pages.size) > 2 ? domain : [])),
  );
}

const listed = (text: string) =>
  text
    .split(/[,，、;；\n]/)
    .map((part) => part.trim())
    .filter(Boolean);

/** However they are parted, and with or without a name: "Ann <ann@a.example> / bob@a.example". */
export const addressesIn = (text = ''): string[] =>
  text.match(/[^\s,;/|<>()，；、（）:：]+@[^\s,;/|<>()，；、（）]+/g) ?? [];

type Cells = Partial<Record<Column, string>>;

function readRow(cells: Cells): Omit<ImportRow, 'row_no'> {
  const { first_name, last_name, contact_title, contact_email, email_addresses, ...others } = cells;
  const { contact_name = [first_name, last_name].filter(Boolean).join(' '), ...about } = others;
  const { key_words, country_code, ...texts } = about;
  const domain = domainOf(texts.domain || texts.website_url || '');
  const addresses = addressesIn(email_addresses);
  // The address beside a person's name is his, whatever its column is called.
  const [address] = contact_email ? addressesIn(contact_email) : contact_name ? addresses : [];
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
    ...(key_words && { key_words: listed(key_words) }),
    ...((contact_name || address) && { key_contacts: [person] }),
  };
}

/** Printed lists repeat their headings on every page. */
export const isRepeated = (row: Table[number], headings: Table[number]): boolean =>
  row.every((cell, index) => !cell || cell === headings[index]);

/** How people write that there is nothing. Of long numbers, spreadsheet programs leave no more than "8.6138E+12" in a CSV file. */
const NOTHING = /^(?:无|没有|暂无|n\/?a|[-—/]+|\d(?:\.\d+)?E\+\d+)$/i;
export const isNothing = (cell: string): boolean => !cell || NOTHING.test(cell);

/** "在建" is none, nor is the page of a person, as LinkedIn exports it beside the company. */
const isSite = (text: string): boolean => text.includes('.') && !/linkedin\.com\/in\//i.test(text);

/** Where a row has several people, "职位 2" tells of the second. */
function furtherPerson(heading: string) {
  const [, before = '', number = ''] = /^(.*\D)(\d+)\s*$/s.exec(heading) ?? [];
  const name = columnOf(before);
  return name?.startsWith('contact_') ? { name, number } : undefined;
}

const WITH_LINES: ReadonlySet<unknown> = new Set<Column>(['description', 'key_words', 'phone']);

function companiesIn(table: Table): Omit<ImportRow, 'row_no'>[] {
  const at = headingsIn(table, ['display_name', 'website_url', 'domain']);
  const columns = table[at]?.map((heading) => columnOf(heading) ?? furtherPerson(heading)) ?? [];
  return table.slice(at + 1).flatMap((row) => {
    if (isSum(row) || isRepeated(row, table[at] ?? [])) return [];
    const cells: Cells = {};
    const others = new Map<string, Cells>();
    for (const [index, column] of columns.entries()) {
      const cell = row[index]?.trim() ?? '';
      const value = WITH_LINES.has(column) ? cell : inOneLine(cell);
      if (!column || isNothing(value) || (column === 'website_url' && !isSite(value))) continue;
      if (typeof column === 'string') cells[column] ??= value;
      else others.set(column.number, { ...others.get(column.number), [column.name]: value });
    }
    const { display_name, website_url, domain } = cells;
    if (!display_name && !website_url && !domain) return [];
    const company = { display_name, website_url, domain };
    return [cells, ...[...others.values()].map((person) => ({ ...company, ...person }))].map(readRow);
  });
}

/** Companies are the same by their domain, else by their name. */
export const sameKey = ({ domain, display_name }: { domain?: string; display_name?: string }): string =>
  domain || (display_name ?? '').trim().toLowerCase();

type Company = Omit<ImportRow, 'row_no'>;

/** Many lists have a row for each person: what comes first holds, people and addresses are added. */
function joined(first: Company, next: Company): Company {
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

/** The companies in a file's sheets, each once. */
export function recognise(tables: readonly Table[]): ImportRow[] {
  const found = new Map<string, Company>();
  const all = tables.filter((table) => table.length).flatMap(companiesIn);
  const shared = sharedDomains(all.map(({ display_name, website_url }) => [display_name, website_url]));
  for (const { domain = '', ...rest } of all) {
    const company = domain && !shared.has(domain) ? { ...rest, domain } : rest;
    const key = sameKey(company) || (company.website_url ?? '');
    const known = found.get(key);
    found.set(key, known ? joined(known, company) : company);
  }
  return [...found.values()].map((company, index) => {
    // Lists of web sites name nobody.
    const display_name = company.display_name ?? company.domain ?? company.website_url;
    return { row_no: index + 1, ...company, ...(display_name && { display_name }) };
  });
}
