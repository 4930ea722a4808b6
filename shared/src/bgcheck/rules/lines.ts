import { withPlainSigns } from '@/design/controls/input/keyboard-type';
import { validateEmail } from '@/design/values/email-address';
import type { BackgroundCheckCompanyInput } from '../types';

/**
 * A bullet or number before an entry of a list. A number glued to what follows may be part of it: "1688.com" and
 * "3.14 GmbH" are names, "1.acme.com" is the first entry.
 */
const LIST_MARK = /^\s*(?:[-*•·]|\d+(?:[、)]|\.(?!\d|(?:com|cn|com\.cn)(?![\w.-]))))\s*/i;
const DOMAIN_PATTERN = /^(?:https?:\/\/)?(?:www\.)?[a-z\d-]+(?:\.[a-z\d-]+)+(?:\/\S*)?$/i;

/** Where a company has a page among others, it is that page and not the site that tells who it is. */
const SHARED_SITE = /^(?:[\w-]+\.)?(?:facebook|instagram|linkedin|tiktok|twitter|x)\.com\/[^?#]/;

/** Whoever writes from there is not that company. */
const FREE_MAIL =
  /^(?:gmail|googlemail|hotmail|outlook|live|msn|yahoo|ymail|icloud|aol|gmx|web|mail|yandex|proton|protonmail|qq|foxmail|163|126|sina)\.(?:com?|net|de|fr|it|es|ru|me|br|in|uk|co\.\w\w|com\.\w\w)$/;

/** As mail programs copy it, "Ann Lee <ann@acme.com>": the person's name would be checked as a company. */
const RECIPIENT = /^[^<>]*<([^\s<>@]+@[^\s<>]+)>[;,]?\s*$/;

export function parseCompanyLine(line: string): BackgroundCheckCompanyInput | null {
  const written = line.replace(LIST_MARK, '').replaceAll(/\s+/g, ' ').replace(RECIPIENT, '$1').trim();
  if (!written) return null;
  // "acme。com", as an input method writes it, would be checked as the name of a company.
  const plain = withPlainSigns(written, 'email-address');
  const text = validateEmail(plain) || DOMAIN_PATTERN.test(plain) ? plain : written;
  if (validateEmail(text)) {
    const host = text.slice(text.indexOf('@') + 1).toLowerCase();
    return { company_name: FREE_MAIL.test(host) ? text.toLowerCase() : host, email: text };
  }
  if (!DOMAIN_PATTERN.test(text)) return { company_name: text };
  const address = text
    .replace(/^https?:\/\//i, '')
    .replace(/^www\./i, '')
    .toLowerCase();
  if (SHARED_SITE.test(address)) return { company_name: address.replace(/\/?(?:[?#].*)?$/, '') };
  const domain = address.replace(/\/.*/, '');
  return { company_name: domain, domain };
}

/** No company is called so. */
const NAME_HEADING =
  /^(?:公司|企业|客户|买家|供应商)(?:名|名称|全称)$|^(?:company|customer|client|buyer)[ _]?name$/i;
const HEADING =
  /^(?:序号|编号|公司|企业|客户|名称|官网|网址|网站|域名|邮箱|国家|地区|城市|地址|电话|手机|联系人|职位|行业|产品|备注|no\.?|company|customer|name|website|url|domain|e-?mail|country|city|address|phone|contact|industry|products?|notes?)$/i;

/** What stands above the columns comes along when a whole table is copied, and a check of it would cost as much. */
function isHeadingRow(line: string): boolean {
  const cells = line
    .split('\t')
    .map((cell) => cell.trim())
    .filter(Boolean);
  return (
    cells.some((cell) => NAME_HEADING.test(cell)) ||
    (cells.length > 1 && cells.every((cell) => HEADING.test(cell)))
  );
}

/** Spreadsheets put a cell of several lines into quotes. */
const joinedCells = (text: string): string =>
  text.replaceAll(/(?<=^|[\t\n])"((?:[^"\t\n]|"")*\n(?:[^"\t]|"")*)"(?=[\t\r\n]|$)/g, (_, cell: string) =>
    cell.replaceAll(/\r?\n/g, ' ').replaceAll('""', '"'),
  );

/** A line copied from a spreadsheet: its cells tell one company's name, site and address, and whatever else is known. */
function parseCopiedRow(line: string): BackgroundCheckCompanyInput | null {
  const cells = line.split('\t').flatMap((cell) => parseCompanyLine(cell) ?? []);
  const [first] = cells;
  if (!first || cells.length === 1) return first ?? null;
  const name = cells.find(
    ({ company_name: text, domain, email }) => !domain && !email && /\p{L}/u.test(text),
  );
  const domain = cells.find((cell) => cell.domain)?.domain;
  const email = cells.find((cell) => cell.email)?.email;
  return {
    company_name: (name ?? first).company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: line
      .split('\t')
      .map((cell) => cell.trim())
      .filter(Boolean)
      .join(' | '),
  };
}

/** One company a line, each once. */
export function parseCompanyList(text: string): BackgroundCheckCompanyInput[] {
  const found = new Map<string, BackgroundCheckCompanyInput>();
  for (const line of joinedCells(text).split(/\r?\n/)) {
    const company = isHeadingRow(line) ? null : parseCopiedRow(line);
    if (!company) continue;
    const identity = (company.email ?? company.domain ?? company.company_name).toLowerCase();
    if (!found.has(identity)) found.set(identity, company);
  }
  return [...found.values()];
}
