import { splitRow, startsWithBar } from '@/design/markdown/table-row';
import { validateEmail } from '@/design/values/email-address';
import { countryFlagNameMap } from '@/prospects/data/countries';
import { joinLines, isTotalRow, toSimplified } from '@/prospects/data/table-cells';
import type { BackgroundCheckCompanyInput } from '../types';
import { parseCompanyLine } from './company-line';

/** Headings of the column with company names, most specific first. The last two may also head a column of persons. */
const NAME_HEADINGS = [
  /^(?:公司|企业|客户|买家|供应商|采购商|单位)(?:名|名称|全称)$|^(?:company|customer|client|buyer|importer)name$/,
  /^(?:公司|企业|客户公司|company)$/,
  /^(?:客户|买家|供应商|采购商|customer|client|buyer|importer)$/,
  /^(?:名称|name)$/,
];
const HEADING =
  /^.{0,4}(?:序号|编号|官网|网址|网站|域名|邮箱|国家|国别|地区|城市|地址|电话|手机|姓名|联系人|联系方式|职位|职务|行业|产品|人数|规模|日期|时间|金额|备注)$|^(?:no|website|url|domain|email(?:address)?|country|city|address|tel|phone(?:no)?|mobile|contact(?:name|person|email)?|position|title|industry|employees|products?|date|amount|notes?|remarks?)$/;

/** Whether a cell is one of the headings, also in two languages or with a note: "公司名称（英文）", "公司名称 Company". */
const isHeading = (cell: string, ...headings: readonly RegExp[]): boolean => {
  const text = toSimplified(cell.toLowerCase().replaceAll(/\(.*?\)|（.*?）|[^\p{L}]/gu, ''));
  const languages = text.match(/[a-z]+|[^a-z]+/g) ?? [];
  return languages.length > 0 && languages.every((part) => headings.some((heading) => heading.test(part)));
};

const cellsOf = (line: string): string[] => line.split('\t').map((cell) => cell.trim());

/**
 * Finds the column with company names if the line is a heading row: -1 if there is none, undefined for any other line.
 * Headings must be recognized, or they would be checked and charged as a company. In the first row "Company" is always a
 * heading.
 */
export function nameColumnIn(line: string, isFirstRow = false): number | undefined {
  const cells = cellsOf(line);
  const columns = NAME_HEADINGS.map((heading) => cells.findIndex((cell) => isHeading(cell, heading)));
  const [sure = -1, likely = -1] = columns;
  if (sure !== -1) return sure;
  if (isFirstRow && likely !== -1) return likely;
  // Other headings are common words, so the row must have several of them; without a name column, nothing else.
  const filled = cells.filter(Boolean);
  const headings = filled.filter((cell) => isHeading(cell, HEADING, ...NAME_HEADINGS));
  const nameColumn = columns.find((column) => column >= 0) ?? -1;
  const isHeadingRow = headings.length > 1 && (nameColumn >= 0 || headings.length === filled.length);
  return isHeadingRow ? nameColumn : undefined;
}

/** Joins the lines of multi-line cells, which spreadsheets copy in quotes. */
export const joinMultilineCells = (text: string): string =>
  text.replaceAll(/(?<=^|[\t\n])"((?:[^"\t\n]|"")*\n(?:[^"\t]|"")*)"(?=[\t\r\n]|$)/g, (_, cell: string) =>
    joinLines(cell).replaceAll('""', '"'),
  );

/** Converts a row of a Markdown table, as copied from a chat, into tab-separated cells. */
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

/** The first address of a cell with several ones. */
function firstAddress(cell: string): string {
  const parts = cell.split(/[\s,;/，；、]+/).filter(Boolean);
  return (parts.every(validateEmail) && parts[0]) || cell;
}

/** Parses a row copied from a spreadsheet into a company with its name, domain and mail address. */
export function parseCopiedRow(
  line: string,
  nameColumn: number | undefined,
): BackgroundCheckCompanyInput | null {
  const texts = cellsOf(line).map(firstAddress);
  const cells = texts.flatMap((cell) => parseCompanyLine(cell) ?? []);
  const domain = cells.find((cell) => cell.domain)?.domain;
  const email = cells.find((cell) => cell.email)?.email;
  if (!domain && !email && isTotalRow(texts)) return null;
  const names = cells.filter((cell) => !cell.domain && !cell.email && /\p{L}/u.test(cell.company_name));
  const name =
    nameColumn === undefined
      ? (names.find((cell) => !(countries ??= countryNames()).has(cell.company_name)) ?? names[0] ?? cells[0])
      : (parseCompanyLine(texts[nameColumn] ?? '') ?? cells.find((cell) => cell.domain ?? cell.email));
  if (!name || cells.length === 1) return name ?? null;
  return {
    company_name: name.company_name,
    ...(domain && { domain }),
    ...(email && { email }),
    raw_row: cellsOf(line).filter(Boolean).join(' | '),
  };
}
