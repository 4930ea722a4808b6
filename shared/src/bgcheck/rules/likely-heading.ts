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

/**
 * Whether a cell of the first row heads the "names" of companies or other values. "certain": the values below it confirm that;
 * "likely": it may also be a value.
 */
function judgeHeading(cell: string, below: readonly string[]): 'names' | 'certain' | 'likely' | undefined {
  // "客户" above "潜在客户" is a value: the kind of a company.
  if (below.some((value) => value === cell || isHeading(value) || isLikelyNameHeading(value)))
    return undefined;
  if (isLikelyNameHeading(cell)) return 'names';
  const column = columnOf(cell);
  // "(公司)" is only a remark.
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
  const headings = cells.map((cell, column) =>
    judgeHeading(
      cell,
      rows.flatMap((row) => row[column] || []),
    ),
  );
  const sites = siteColumnsIn(cells);

  const name = headings.indexOf('names');
  if (name >= 0) {
    const areHeadingsBefore = cells.slice(0, name).every((cell) => !cell || isHeading(cell));
    return areHeadingsBefore ? { name, sites } : undefined;
  }

  // An unknown word heads the names if another heading is certain, or if all other cells are headings.
  const unknown = cells.findIndex((cell) => cell && !isHeading(cell));
  if (unknown < 0) return undefined;
  const others = headings.filter((_, column) => cells[column] && column !== unknown);
  const areAllHeadings = others.length > 0 && others.every(Boolean);
  return areAllHeadings || others.includes('certain') ? { name: unknown, sites } : undefined;
}
