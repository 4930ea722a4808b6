import { countOf } from '../edit-requests/read-request';
import { withoutPlaces } from './markets';

/** Numbers of employees as the client's forms name them. */
const SIZES = ['1-10', '11-50', '51-200', '201-500', '501-1000', '1001-5000', '5001-10000'];

/** The sizes of most companies that a search finds. */
export const COMMON_SIZES = ['11-50', '51-200', '201-500', '1-10'];

const MIDDLE =
  /中型|大一?[点些]|[太别]小|(?:不要|别[要找给])[^，]{0,2}小|更大|(?<![\d一二三五十])大[客买][户家]|(?<![最量力求额购太])大(?:的|厂)(?!放|排|在)|有实力/;
const WORDS: [words: RegExp, sizes: string[]][] = [
  [/中小型?/, ['11-50', '51-200']],
  [MIDDLE, ['51-200', '201-500']],
  [
    /小[型厂]|小公司|小企业|小一?[点些]|小的|小[客买][户家]|(?:太|别|不要)大|作坊|夫妻店|[十几]来?个人/,
    ['1-10', '11-50'],
  ],
  [/大型|大公司|大企业|大集团/, ['501-1000', '1001-5000']],
];

const AT_LEAST = /以上|起|至少|(?<!不)(?:超过|大于|多于)|不(?:低|少|小)于/;
export const AT_MOST = /以下|以内|之内|最多|不到|不足|不(?:超过|大于|多于)|(?<!不)(?:低|少|小)于/;

function sizesBetween(least: number, most: number): string[] {
  const withLimits = SIZES.map((size) => ({ size, limits: size.split('-').map(Number) as [number, number] }));
  const within = withLimits.filter(({ limits: [low, high] }) => low >= least && high <= most);
  const touching = withLimits.filter(({ limits: [low, high] }) => high >= least && low <= most);
  return (within.length ? within : touching).map(({ size }) => size);
}

/** The company sizes that a request names: "51-200 人", "200 人以上", "中型"; none when it names no size. */
export function sizesIn(typed: string): string[] {
  // Neither "加拿大客户" nor "欧洲太大了" is about companies.
  const text = withoutPlaces(typed).replace(/ 太大/, '');
  const [, from, to] = /(\d+)\s*(?:[-–~—至到])\s*(\d+)\s*(?:人|名)/.exec(text) ?? [];
  if (from && to) return sizesBetween(Number(from), Number(to));
  const number = countOf(text.replace(/(?:员工|人数)\D{0,4}\d+/, '$&人'), '[多个]?(?:人|名|员工)');
  // Far larger companies would not be what the user has in mind.
  if (number && AT_LEAST.test(text)) return sizesBetween(number, Infinity).slice(0, 2);
  if (number && AT_MOST.test(text)) return sizesBetween(1, number);
  return WORDS.find(([words]) => words.test(text))?.[1] ?? [];
}
