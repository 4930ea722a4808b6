import type { ProspectCompany } from '../prospects/records';
import { translateEntry } from './dictionary';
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
/** A catalogue of goods by a word in their name. */
const KNOWN_GOODS: Record<string, Omit<Product, 'name'>> = {
  太阳能灯: { english: 'Solar garden lights', hsCode: '940541', price: 6.4 },
  露营灯: { english: 'Rechargeable camping lanterns', hsCode: '851310', price: 7.9 },
  矿灯: { english: 'LED mining cap lamps', hsCode: '851310', price: 18.5 },
  筒灯: { english: 'Aluminium LED downlights', hsCode: '940511', price: 4.8 },
  灯具: { english: 'LED luminaires', hsCode: '940511', price: 9.6 },
  LED: { english: 'LED luminaires', hsCode: '940511', price: 9.6 },
  照明: { english: 'LED luminaires', hsCode: '940511', price: 9.6 },
  五金: { english: 'Hand tools and hardware', hsCode: '820559', price: 3.2 },
  工具: { english: 'Hand tools', hsCode: '820559', price: 5.1 },
  包装: { english: 'Food packaging paper boxes', hsCode: '481920', price: 0.32 },
  宠物: { english: 'Pet supplies', hsCode: '420100', price: 4.1 },
  厨具: { english: 'Kitchenware', hsCode: '732393', price: 6.7 },
  餐具: { english: 'Tableware', hsCode: '691110', price: 2.4 },
  家具: { english: 'Wooden furniture', hsCode: '940360', price: 48 },
  文具: { english: 'Stationery', hsCode: '960810', price: 0.45 },
  花盆: { english: 'Flower pots', hsCode: '392690', price: 1.9 },
  园艺: { english: 'Garden tools', hsCode: '820190', price: 4.4 },
  耳机: { english: 'Wireless earphones', hsCode: '851830', price: 8.2 },
  玩具: { english: 'Educational toys', hsCode: '950300', price: 5.8 },
  纺织: { english: 'Home textiles', hsCode: '630260', price: 6.2 },
  家居: { english: 'Home decor', hsCode: '940599', price: 7.3 },
  日用百货: { english: 'Consumer goods', hsCode: '', price: 4.5 },
};
/** Names of some goods when the key stands alone. */
const DISPLAY_NAMES: Record<string, string> = { LED: 'LED 灯具', 照明: '灯具', 宠物: '宠物用品' };
const DEFAULT_PRICE = 6;

const matchingKeys = (text: string) =>
  Object.keys(KNOWN_GOODS).filter((word) => text.toUpperCase().includes(word));
/** Words that add nothing to known goods. */
const FILLER = /用品|产品|类|户外|设计师|[\s、/]/g;

/** The first goods of the catalogue whose name occurs in a text. */
export function findInCatalogue(text: string): Product | undefined {
  const [name] = matchingKeys(text);
  return name
    ? { name: DISPLAY_NAMES[name] ?? name, ...(KNOWN_GOODS[name] as Omit<Product, 'name'>) }
    : undefined;
}

/** Looks goods up by name. Unknown goods keep the user's own words. */
export function goodsByName(words: string): Product {
  // Two items of a long list are enough.
  const name = words
    .split(/[、，,;；]/)
    .slice(0, 2)
    .join('、')
    .trim();
  const knownGoods = findInCatalogue(name);
  const otherWords = matchingKeys(name)
    .reduce((text, word) => text.replaceAll(new RegExp(word, 'gi'), ''), name)
    .replaceAll(FILLER, '');
  // With other words they are not the same goods: "不锈钢餐具" is not just "餐具".
  if (knownGoods && !otherWords) return knownGoods;
  const english = translateGoods(name);
  return {
    name,
    english: (english?.english ?? translateEntry(name) ?? name).replace(/^[a-z]/, (sign) =>
      sign.toUpperCase(),
    ),
    hsCode: english?.hsCode ?? '',
    price: knownGoods?.price ?? DEFAULT_PRICE,
  };
}

export const isKnownGoods = (name: string): boolean =>
  matchingKeys(name).length > 0 || translateGoods(name) !== undefined;

/** Suffix of an invented company's industry, after the goods for which it was found. */
const TRADING = '进口与批发';
export const industryOf = ({ name }: Product): string => `${name}${TRADING}`;

/** The goods of a company that a search has found; undefined for other companies. */
export function goodsOf({
  industry,
  key_words,
}: Pick<ProspectCompany, 'industry' | 'key_words'>): Product | undefined {
  if (!industry.endsWith(TRADING)) return undefined;
  const goods = goodsByName(industry.slice(0, -TRADING.length));
  return { ...goods, english: key_words[0] || goods.english };
}

export const isLatin = (text: string): boolean => text !== '' && !/\p{sc=Han}/u.test(text);

/** Stands for goods without an English name. */
export const UNNAMED = 'products';

/**
 * The English name of goods, in lower case for the middle of a sentence. Goods without an English name take that of
 * `own` goods with a matching name.
 */
export function englishName({ name, english }: Product, own: readonly Product[] = []): string {
  const ownEnglishName = own.find((one) => name.includes(one.name) && isLatin(one.english))?.english;
  return (isLatin(english) ? english : (ownEnglishName ?? UNNAMED)).replace(/^[A-Z](?=[a-z])/, (sign) =>
    sign.toLowerCase(),
  );
}
