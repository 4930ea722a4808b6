import { columnOf, type Column } from '@/prospects/data/column-headings';
import { findCountryCode } from '@/prospects/data/country-code';
import { cellsOf, isHeading, isValue, lettersOf, siteColumnsIn, type Columns } from './heading-row';

/** Says which companies or names a column lists: "潜在客户", "Legal Name". */
const QUALIFIERS =
  /^(?:公司|企业|客户|买家|潜在|目标|意向|重点|合作|海外|国外|境外|英文|中文|外文|注册|company|customer|buyer|business|potential|target|legal|registered|trading|official|full|english|local)+(?=.)/;
const PARTY = /^(?:买方|潜客|外商|店铺|entity|entities|prospect|lead|partner)$/;
const ENDING = /(?:名称|全称|简称|名单|名|list|name)$/;

/** Whether a cell probably heads names of companies. Companies can have such names too: "Target Company". */
function isLikelyNameHeading(cell: string): boolean {
  const letters = lettersOf(cell);
  const variants = [letters, letters.replace(/s$/, ''), letters.replace(ENDING, '')];
  return variants.some((words) => {
    const party = words.replace(QUALIFIERS, '');
    return columnOf(party) === 'display_name' || PARTY.test(party);
  });
}

const isCountry = (cell: string): boolean => findCountryCode(cell) !== undefined;
/** "GmbH", "Co., Ltd". */
const LEGAL_FORM =
  /(?:有限公司|集团|株式会社|(?:^|[\s.,])(?:ab|ag|as|bv|co|corp|gmbh|inc|kg|llc|llp|ltd|limited|nv|oy|plc|pty|sa|sarl|sas|sl|spa|srl|ооо|ао)\.?)$/i;
/** The first dot of "S.A.". */
const DOT_IN_ABBREVIATION = /(?<=\b\p{L})\.(?=\p{L}\b)/gu;
const isCompany = (cell: string): boolean => LEGAL_FORM.test(cell.replaceAll(DOT_IN_ABBREVIATION, ''));
const canBeHeading = (cell: string): boolean =>
  isHeading(cell) || !(isValue(cell) || isCountry(cell) || isCompany(cell));

const hasAddress = (cell: string): boolean => /\S\.\S|@/.test(cell);
const hasDigit = (cell: string): boolean => /\d/.test(cell);
/** The values expected below a heading. Above other values the word is no heading: "手机" can be a product. */
const EXPECTED_VALUES: Partial<Record<Column, (cell: string) => boolean>> = {
  website_url: hasAddress,
  domain: hasAddress,
  email_addresses: hasAddress,
  contact_email: hasAddress,
  phone: hasDigit,
  employees: hasDigit,
};

/** Whether a cell heads a column other than that of names. "likely": it may also be a value. */
function judgeHeading(cell: string, below: readonly string[]): 'certain' | 'likely' | undefined {
  const column = columnOf(cell);
  // "经销商" may be a value: the kind of a company.
  if (!isHeading(cell) || column === 'display_name') return undefined;
  if (column === 'country_code') return below.some(isCountry) ? 'certain' : 'likely';
  const isExpected = column && EXPECTED_VALUES[column];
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
  if (!rows.length || !cells.every(canBeHeading)) return undefined;
  const valuesBelow = cells.map((_, column) => rows.flatMap((row) => row[column] || []));
  // "客户" above "潜在客户" heads kinds of companies, not names.
  const headsKinds = cells.map((cell, column) =>
    valuesBelow[column]!.some((value) => value === cell || isHeading(value) || isLikelyNameHeading(value)),
  );
  const sites = siteColumnsIn(cells);

  const name = cells.findIndex((cell, column) => !headsKinds[column] && isLikelyNameHeading(cell));
  if (name >= 0) {
    const areHeadingsBefore = cells.slice(0, name).every((cell) => !cell || isHeading(cell));
    return areHeadingsBefore ? { name, sites } : undefined;
  }

  // An unknown word heads the names if the other cells are headings.
  const unknown = cells.findIndex((cell) => cell && !isHeading(cell));
  if (unknown < 0) return undefined;
  const otherHeadings = cells.flatMap(
    (cell, column) => (!headsKinds[column] && judgeHeading(cell, valuesBelow[column]!)) || [],
  );
  const otherCount = cells.filter(Boolean).length - 1;
  const areAllHeadings = otherCount > 0 && otherHeadings.length === otherCount;
  return areAllHeadings || otherHeadings.includes('certain') ? { name: unknown, sites } : undefined;
}
