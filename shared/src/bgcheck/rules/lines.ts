import { withPlainSigns } from '@/design/controls/input/keyboard-type';
import { splitRow, startsWithBar } from '@/design/markdown/table-row';
import { validateEmail } from '@/design/values/email-address';
import { countryFlagNameMap } from '@/prospects/data/countries';
import type { BackgroundCheckCompanyInput } from '../types';

/**
 * A bullet or number before an entry of a list. A number glued to what follows may be part of it: "1688.com" and
 * "3.14 GmbH" are names, "1.acme.com" is the first entry.
 */
const LIST_MARK = /^\s*(?:[-*•·]|\d+(?:[、)]|\.(?!\d|(?:com|cn|com\.cn)(?![\w.-]))))\s*/i;
/** Prices and dates, "12.50" and "2024.05.01", are none. */
const DOMAIN_PATTERN = /^(?:https?:\/\/)?(?:www\.)?[a-z\d-]+(?:\.[a-z\d-]+)*\.(?=[a-z])[a-z\d-]+(?:\/\S*)?$/i;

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

/** What stands above the names of companies, the surest first. The last two may be people where others stand beside them. */
const NAME_HEADINGS = [
  /^(?:公司|企业|客户|买家|供应商|采购商|单位)(?:名|名称|全称)$|^(?:company|customer|client|buyer|importer)name$/,
  /^(?:公司|企业|客户公司|company)$/,
  /^(?:客户|买家|供应商|采购商|customer|client|buyer|importer)$/,
  /^(?:名称|name)$/,
];
const HEADING =
  /^.{0,4}(?:序号|编号|官网|网址|网站|域名|邮箱|国家|国别|地区|城市|地址|电话|手机|姓名|联系人|联系方式|职位|职务|行业|产品|人数|规模|日期|时间|金额|备注)$|^(?:no|website|url|domain|email(?:address)?|country|city|address|tel|phone(?:no)?|mobile|contact(?:name|person|email)?|position|title|industry|employees|products?|date|amount|notes?|remarks?)$/;

/** Headings of lists from 香港 and 台湾, and how they are written above. */
const TRADITIONAL = '稱業戶買應單號編網郵國別區電話機聯絡職務產規時間額備註';
const SIMPLIFIED = '称业户买应单号编网邮国别区电话机联系职务产规时间额备注';

/** "公司名称（英文）", "Company Name*" and "公司名称 Company" say the same; "ABC公司" is one. */
const isWritten = (cell: string, ...headings: readonly RegExp[]): boolean => {
  const text = cell
    .toLowerCase()
    .replaceAll(/\(.*?\)|（.*?）|[^\p{L}]/gu, '')
    .replaceAll(/\p{sc=Han}/gu, (sign) => SIMPLIFIED[TRADITIONAL.indexOf(sign)] ?? sign);
  const languages = text.match(/[a-z]+|[^a-z]+/g) ?? [];
  return languages.length > 0 && languages.every((part) => headings.some((heading) => heading.test(part)));
};

const cellsOf = (line: string): string[] => line.split('\t').map((cell) => cell.trim());

/**
 * In which cell of a row of headings the names stand, -1 for none; nothing for any other row. Headings come along when a whole
 * table is copied, and a check of them would cost as much.
 */
function nameColumnIn(line: string): number | undefined {
  const cells = cellsOf(line);
  const places = NAME_HEADINGS.map((heading) => cells.findIndex((cell) => isWritten(cell, heading)));
  if (places[0] !== -1) return places[0];
  const filled = cells.filter(Boolean);
  const known = filled.filter((cell) => isWritten(cell, HEADING, ...NAME_HEADINGS));
  const column = places.find((at) => at >= 0) ?? -1;
  return known.length > 1 && (column >= 0 || known.length === filled.length) ? column : undefined;
}

/** Spreadsheets put a cell of several lines into quotes. Chinese names have no blank where they were broken. */
const joinedCells = (text: string): string =>
  text.replaceAll(/(?<=^|[\t\n])"((?:[^"\t\n]|"")*\n(?:[^"\t]|"")*)"(?=[\t\r\n]|$)/g, (_, cell: string) =>
    cell
      .replaceAll(/(?<=\p{sc=Han})\r?\n(?=\p{sc=Han})/gu, '')
      .replaceAll(/\r?\n/g, ' ')
      .replaceAll('""', '"'),
  );

/** A table of an answer is copied as it is stored: "| **Acme** | [acme.com](https://acme.com) |". */
function withoutMarkdown(line: string): string {
  if (!startsWithBar(line)) return line;
  const cells = splitRow(line).map((cell) =>
    cell.replaceAll(/\*\*|`/g, '').replaceAll(/\[([^\]]*)\]\([^)]*\)/g, '$1'),
  );
  return cells.every((cell) => /^:?-+:?$/.test(cell)) ? '' : cells.join('\t');
}

function countryNames(): ReadonlySet<string> {
  const english = new Intl.DisplayNames('en', { type: 'region' });
  const codes = Object.entries(countryFlagNameMap);
  return new Set([
    'UK',
    'USA',
    'UAE',
    'England',
    'Turkey',
    ...codes.flatMap(([code, name]) => [code.toUpperCase(), name, english.of(code.toUpperCase()) ?? name]),
  ]);
}
let countries: ReadonlySet<string> | undefined;

const SUM = /^(?:合计|总计|小计|total)\s*[:：]?$/i;
/** The line that adds a table up has only figures beside that word. "Total" in France is a company. */
const isSum = (cells: readonly string[]): boolean =>
  cells.some((cell) => SUM.test(cell)) &&
  cells.every((cell) => SUM.test(cell) || /\d/.test(cell) || !/\p{L}/u.test(cell));
/** How names of foreign companies end. Chinese ones stand in customer lists, too: the user's own. */
const LEGAL_FORM =
  /(?:\b(?:gmbh|ltd|limited|llc|inc|corp|srl|ltda|kg|ag|bv|oy|ab|plc|pty)|\bs\.?a|\bs\.?p\.?a|\bb\.v)\.?$/i;

/** Of a cell with several addresses, the first. */
function firstAddress(cell: string): string {
  const parts = cell.split(/[\s,;/，；、]+/).filter(Boolean);
  return (parts.every(validateEmail) && parts[0]) || cell;
}

/** A line copied from a spreadsheet: its cells tell one company's name, site and address, and whatever else is known. */
function parseCopiedRow(line: string, nameColumn: number | undefined): BackgroundCheckCompanyInput | null {
  const written = cellsOf(line).map(firstAddress);
  const cells = written.flatMap((cell) => parseCompanyLine(cell) ?? []);
  const domain = cells.find((cell) => cell.domain)?.domain;
  const email = cells.find((cell) => cell.email)?.email;
  if (!domain && !email && isSum(written)) return null;
  const texts = cells.filter((cell) => !cell.domain && !cell.email && /\p{L}/u.test(cell.company_name));
  const name =
    nameColumn === undefined
      ? (texts.find((cell) => LEGAL_FORM.test(cell.company_name)) ??
        texts.find((cell) => !(countries ??= countryNames()).has(cell.company_name)) ??
        texts[0] ??
        cells[0])
      : (parseCompanyLine(written[nameColumn] ?? '') ?? cells.find((cell) => cell.domain ?? cell.email));
  if (!name || cells.length === 1) return name ?? null;
  return {
    company_name: name.company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: cellsOf(line).filter(Boolean).join(' | '),
  };
}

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
