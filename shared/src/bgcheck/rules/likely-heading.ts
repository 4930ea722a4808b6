import { columnOf, type Column } from '@/prospects/data/column-headings';
import { findCountryCode } from '@/prospects/data/country-code';
import { parseCompanyLine } from './company-line';
import { cellsOf, isHeading, lettersOf, siteColumnsIn, type Columns } from './heading-row';

/** Says which companies or names a column lists: "潜在客户", "Legal Name". */
const QUALIFIERS =
  /^(?:公司|企业|客户|买家|潜在|目标|意向|重点|合作|海外|国外|境外|英文|中文|外文|注册|company|customer|buyer|business|potential|target|legal|registered|trading|official|full|english|local)+(?=.)/;
const PARTY = /^(?:买方|潜客|外商|店铺|entity|entitie|prospect|lead|partner)$/;
const ENDING = /(?:名称|全称|简称|名单|名|list|name)$/;

/** Whether a cell probably heads names of companies. Companies can have such names too: "Target Company". */
export function isLikelyNameHeading(cell: string): boolean {
  const letters = lettersOf(cell);
  return [letters, letters.replace(/s$/, ''), letters.replace(ENDING, '')]
    .map((words) => words.replace(QUALIFIERS, ''))
    .some((words) => columnOf(words) === 'display_name' || PARTY.test(words));
}

const isCountry = (cell: string): boolean => findCountryCode(cell) !== undefined;
/** "GmbH", "Co., Ltd". */
const LEGAL_FORM =
  /(?:有限公司|集团|株式会社|(?:^|[\s.,])(?:ab|ag|as|bv|co|corp|gmbh|inc|kg|llc|llp|ltd|limited|nv|oy|plc|pty|sa|sarl|sas|sl|spa|srl|ооо|ао)\.?)$/i;
/** Whether a cell names a company, an address, a country or a number, as headings do not. */
const isValue = (cell: string): boolean =>
  LEGAL_FORM.test(cell.replaceAll(/(?<=\b\p{L})\.(?=\p{L}\b)/gu, '')) ||
  /[\d@]/.test(cell) ||
  parseCompanyLine(cell)?.domain !== undefined ||
  isCountry(cell);

const hasAddress = (cell: string): boolean => /\S\.\S|@/.test(cell);
const hasDigit = (cell: string): boolean => /\d/.test(cell);
/** What stands below a heading. Above anything else the word is a value: "手机" can be a product. */
const VALUES: Partial<Record<Column, (cell: string) => boolean>> = {
  website_url: hasAddress,
  domain: hasAddress,
  email_addresses: hasAddress,
  contact_email: hasAddress,
  phone: hasDigit,
  employees: hasDigit,
};

/** "likely": the cell may also be a value. */
function judgeHeading(cell: string, below: readonly string[]): 'certain' | 'likely' | undefined {
  const column = columnOf(cell);
  // "经销商" is the kind of a company.
  if (!isHeading(cell) || column === 'display_name') return undefined;
  if (column === 'country_code') return below.some(isCountry) ? 'certain' : 'likely';
  const isExpected = column && VALUES[column];
  if (!isExpected || !below.length) return 'likely';
  return below.some(isExpected) ? 'certain' : undefined;
}

/**
 * Finds the columns if the first row probably consists of headings, although none of them is known to head companies.
 * `linesBelow` are the following rows.
 */
export function likelyColumnsIn(line: string, linesBelow: readonly string[]): Columns | undefined {
  const cells = cellsOf(line);
  // Headings may be repeated on each page of a list.
  const rows = linesBelow.filter((below) => below !== line).map(cellsOf);
  if (!rows.length || cells.some((cell) => !isHeading(cell) && isValue(cell))) return undefined;
  const columns = cells.map((cell, at) => {
    const below = rows.flatMap((row) => row[at] || []);
    const hasKinds = below.some((other) => other === cell || isHeading(other) || isLikelyNameHeading(other));
    return {
      isName: !hasKinds && isLikelyNameHeading(cell),
      heading: hasKinds ? undefined : judgeHeading(cell, below),
    };
  });
  const named = columns.findIndex(({ isName }) => isName);
  const name = named >= 0 ? named : cells.findIndex((cell) => cell && !isHeading(cell));
  const headings = columns.flatMap(({ heading }) => heading ?? []);
  const areOthersHeadings = headings.length > 0 && headings.length === cells.filter(Boolean).length - 1;
  const isHeadingRow =
    named >= 0
      ? cells.slice(0, named).every((cell) => !cell || isHeading(cell))
      : areOthersHeadings || headings.includes('certain');
  return isHeadingRow && name >= 0 ? { name, sites: siteColumnsIn(cells) } : undefined;
}
