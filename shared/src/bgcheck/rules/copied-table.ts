import { splitRow, startsWithBar } from '@/design/markdown/table-row';
import { validateEmail } from '@/design/values/email-address';
import { countryFlagNameMap } from '@/prospects/data/countries';
import { joinLines, isTotalRow, toSimplified } from '@/prospects/data/table-cells';
import type { BackgroundCheckCompanyInput } from '../types';
import { parseCompanyLine } from './company-line';

/** What stands above the names of companies, the surest first. The last two may be people where others stand beside them. */
const NAME_HEADINGS = [
  /^(?:公司|企业|客户|买家|供应商|采购商|单位)(?:名|名称|全称)$|^(?:company|customer|client|buyer|importer)name$/,
  /^(?:公司|企业|客户公司|company)$/,
  /^(?:客户|买家|供应商|采购商|customer|client|buyer|importer)$/,
  /^(?:名称|name)$/,
];
const HEADING =
  /^.{0,4}(?:序号|编号|官网|网址|网站|域名|邮箱|国家|国别|地区|城市|地址|电话|手机|姓名|联系人|联系方式|职位|职务|行业|产品|人数|规模|日期|时间|金额|备注)$|^(?:no|website|url|domain|email(?:address)?|country|city|address|tel|phone(?:no)?|mobile|contact(?:name|person|email)?|position|title|industry|employees|products?|date|amount|notes?|remarks?)$/;

/** "公司名称（英文）", "Company Name*" and "公司名称 Company" say the same; "ABC公司" is one. */
const isWritten = (cell: string, ...headings: readonly RegExp[]): boolean => {
  const text = toSimplified(cell.toLowerCase().replaceAll(/\(.*?\)|（.*?）|[^\p{L}]/gu, ''));
  const languages = text.match(/[a-z]+|[^a-z]+/g) ?? [];
  return languages.length > 0 && languages.every((part) => headings.some((heading) => heading.test(part)));
};

const cellsOf = (line: string): string[] => line.split('\t').map((cell) => cell.trim());

/**
 * In which cell of a row of headings the names stand, -1 for none; nothing for any other row. Headings come along when a whole
 * table is copied, and a check of them would cost as much. Above other lines "Company" is one whatever stands beside it.
 */
export function nameColumnIn(line: string, isAboveAll = false): number | undefined {
  const cells = cellsOf(line);
  const places = NAME_HEADINGS.map((heading) => cells.findIndex((cell) => isWritten(cell, heading)));
  const [sure = -1, likely = -1] = places;
  if (sure !== -1) return sure;
  if (isAboveAll && likely !== -1) return likely;
  const filled = cells.filter(Boolean);
  const known = filled.filter((cell) => isWritten(cell, HEADING, ...NAME_HEADINGS));
  const column = places.find((at) => at >= 0) ?? -1;
  return known.length > 1 && (column >= 0 || known.length === filled.length) ? column : undefined;
}

/** Spreadsheets put a cell of several lines into quotes. */
export const joinedCells = (text: string): string =>
  text.replaceAll(/(?<=^|[\t\n])"((?:[^"\t\n]|"")*\n(?:[^"\t]|"")*)"(?=[\t\r\n]|$)/g, (_, cell: string) =>
    joinLines(cell).replaceAll('""', '"'),
  );

/** A table of an answer is copied as it is stored: "| **Acme** | [acme.com](https://acme.com) |". */
export function withoutMarkdown(line: string): string {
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

/** Of a cell with several addresses, the first. */
function firstAddress(cell: string): string {
  const parts = cell.split(/[\s,;/，；、]+/).filter(Boolean);
  return (parts.every(validateEmail) && parts[0]) || cell;
}

/** A line copied from a spreadsheet: its cells tell one company's name, site and address, and whatever else is known. */
export function parseCopiedRow(
  line: string,
  nameColumn: number | undefined,
): BackgroundCheckCompanyInput | null {
  const written = cellsOf(line).map(firstAddress);
  const cells = written.flatMap((cell) => parseCompanyLine(cell) ?? []);
  const domain = cells.find((cell) => cell.domain)?.domain;
  const email = cells.find((cell) => cell.email)?.email;
  if (!domain && !email && isTotalRow(written)) return null;
  const texts = cells.filter((cell) => !cell.domain && !cell.email && /\p{L}/u.test(cell.company_name));
  const name =
    nameColumn === undefined
      ? (texts.find((cell) => !(countries ??= countryNames()).has(cell.company_name)) ?? texts[0] ?? cells[0])
      : (parseCompanyLine(written[nameColumn] ?? '') ?? cells.find((cell) => cell.domain ?? cell.email));
  if (!name || cells.length === 1) return name ?? null;
  return {
    company_name: name.company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: cellsOf(line).filter(Boolean).join(' | '),
  };
}
