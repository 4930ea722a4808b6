import { onlyKnown } from '../outreach/texts/sentence';
import type { ProspectCompany } from '../prospects/records';
import type { Trade } from './example';
import { translateGoods } from './words';

export interface Product {
  name: string;
  /** The Chinese name when no English one is known. */
  english: string;
  /** '' when unknown. */
  hsCode: string;
  /** In US dollars per piece. */
  price: number;
}
/** Goods of the sample data. */
const SAMPLE_GOODS: Record<string, Pick<Product, 'english' | 'hsCode' | 'price'>> = {
  太阳能灯: { english: 'Solar garden lights', hsCode: '940541', price: 6.4 },
  露营灯: { english: 'Rechargeable camping lanterns', hsCode: '851310', price: 7.9 },
  矿灯: { english: 'LED mining cap lamps', hsCode: '851310', price: 18.5 },
  筒灯: { english: 'Aluminium LED downlights', hsCode: '940511', price: 4.8 },
};
const DEFAULT_PRICE = 6;

/** The first three goods of a list such as "灯具、家具、玩具". */
export const itemsOf = (words: string): string[] =>
  words
    .split(/[、，,;；/]/)
    .flatMap((item) => pairIn(item.trim()) ?? item.trim())
    .slice(0, 3);
export const listInEnglish = (names: readonly string[]): string =>
  // "sofas, tables and chairs"
  names.length > 1 && !names.at(-1)!.includes(' and ')
    ? `${names.slice(0, -1).join(', ')} and ${names.at(-1)}`
    : names.join(', ');
/** Two known goods: "尤克里里和民谣吉他", but not "日本和纸胶带". */
function pairIn(item: string): string[] | undefined {
  const [one = '', other = '', ...more] = item.split(/[和与及跟]/);
  if (!translateGoods(other) || more.length) return undefined;
  // "半自动和全自动咖啡机"
  const ends = ['', ...Array.from(other, (_, at) => other.slice(at + 1))];
  const full = ends.map((end) => one + end).find(translateGoods);
  return full ? [full, other] : undefined;
}
export const capitalized = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** Looks goods up by name. Unknown goods keep the user's own words. */
export function goodsByName(words: string): Product {
  const items = itemsOf(words);
  const name = items.join('、');
  const english = items.flatMap((item) => translateGoods(item) ?? []);
  return {
    name,
    english: english.length < items.length ? name : capitalized(listInEnglish(english)),
    hsCode: '',
    price: DEFAULT_PRICE,
    ...SAMPLE_GOODS[name],
  };
}

/** Whether all goods of a list belong to those of another: "LED 灯具" to "灯具、家具". */
export const areAmong = (one: Product, other: Product): boolean =>
  itemsOf(one.name).every((item) => itemsOf(other.name).some((own) => item.includes(own)));

/** The industry of an invented company names the goods for which it was found, after its own trade if it has one. */
export const industryOf = ({ name }: Product, trade = ''): string =>
  trade ? `${trade}（采购${name}）` : `${name}进口与批发`;
const GOODS_IN_INDUSTRY = /（采购(.+)）$|^(.+)进口与批发$/;

/** The goods of a company that a search has found; undefined for other companies. */
export function goodsOf(company: Pick<ProspectCompany, 'industry' | 'key_words'>): Product | undefined {
  const [, bought, name = bought] = GOODS_IN_INDUSTRY.exec(company.industry) ?? [];
  return name ? { ...goodsByName(name), ...onlyKnown({ english: company.key_words[0] }) } : undefined;
}

export const isLatin = (text: string): boolean => text !== '' && !/\p{sc=Han}/u.test(text);

/** Stands for goods without an English name. */
export const UNNAMED = 'products';

const isEnglishName = (english: string): boolean => isLatin(english) && english.toLowerCase() !== UNNAMED;

/**
 * The English name of goods, in lower case for the middle of a sentence: that of the same goods in `known`, else their own, else
 * that of known goods at the end of their name: "手工养蜂器具" takes that of "养蜂器具".
 */
export function englishName({ name, english }: Product, known: readonly Product[] = []): string {
  const [first = ''] = itemsOf(name);
  const named = known.filter((one) => isEnglishName(one.english));
  const same = named.find((one) => one.name === name);
  const similar = named.find((one) => first.endsWith(one.name));
  const own = isEnglishName(english) ? english : undefined;
  const found = same?.english ?? own ?? similar?.english ?? UNNAMED;
  // "Yixing teapots" and "T-shirts" keep their capital.
  const isProper = translateGoods(first)?.charAt(0) === found.charAt(0);
  return isProper ? found : found.replace(/^[A-Z](?=[a-z]+\b)|^E(?=-)/, (letter) => letter.toLowerCase());
}
/** All English names that goods have had, the current one first. */
export function namesOf(product: Product, known: readonly Product[]): string[] {
  const named = [...known, goodsByName(product.name)].filter(({ name }) => name === product.name);
  const all = named.filter((one) => isEnglishName(one.english)).map((one) => englishName(one));
  return [...new Set([englishName(product, known), ...all])];
}
/** The English name of the user's goods. */
export const nameOfOwn = ({ goods, englishNames }: Pick<Trade, 'goods' | 'englishNames'>): string =>
  englishName(goods[0], englishNames);
