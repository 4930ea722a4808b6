import { defineData, type World } from '../core/world';
import type { Trade } from './example';
import { goodsByName, isLatin, UNNAMED, type Product } from './goods';

/** English names of goods that users have entered. */
const englishNames = defineData(
  'goods-in-english',
  (): { user_id: string; name: string; english: string }[] => [],
);

/** The id of a question for the English name of goods, asked before some work: "english:mail:刹车片". */
export const englishQuestionId = (work: string, name: string): string => `english:${work}:${name}`;
/** The work and the goods of such a question; undefined for other questions. */
export function readEnglishQuestion(id: unknown): { work: string; name: string } | undefined {
  const [, work = '', name = ''] = /^english:(\w+):(.*)$/s.exec(String(id)) ?? [];
  return work ? { work, name } : undefined;
}

export const storeEnglishName = (world: World, user_id: string, name: string, english: string): void =>
  void world.get(englishNames).push({ user_id, name, english });

/** The goods that the user has named in English, the latest answer first. */
export const namedGoods = (world: World, user_id: string): Product[] =>
  world
    .get(englishNames)
    .filter((one) => one.user_id === user_id && isLatin(one.english) && one.english !== UNNAMED)
    .map(({ name, english }) => ({ ...goodsByName(name), name, english }))
    .toReversed();

/** The goods with their names in `named`; the same list if it has none of them. */
export function withEnglishNames(goods: Trade['goods'], named: readonly Product[]): Trade['goods'] {
  const nameOf = (product: Product) => named.find(({ name }) => name === product.name)?.english;
  const [first, ...more] = goods.map((product) => ({
    ...product,
    english: nameOf(product) ?? product.english,
  }));
  return first && goods.some(nameOf) ? [first, ...more] : goods;
}

/** The English name in brackets after the Chinese one in a text: "鲜花饼（flower cakes）". */
export const englishBeside = (name: string, text: string): string | undefined =>
  text
    .split(name)
    .slice(1)
    .flatMap((after) => IN_BRACKETS.exec(after)?.[1] ?? [])[0];
const IN_BRACKETS = /^\s*[（(/]\s*(?:英文名?[:：]?\s*)?(?!OEM|ODM|MOQ|FOB)([A-Za-z][A-Za-z' -]{2,40}[a-z])/;
