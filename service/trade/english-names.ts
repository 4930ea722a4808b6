import { defineData, type World } from '../core/world';
import type { Trade } from './example';
import { goodsByName, isLatin, itemsOf, listInEnglish, UNNAMED, type Product } from './goods';
import { translateGoods } from './words';

/** English names of goods that users have entered. */
const englishNames = defineData(
  'goods-in-english',
  (): { user_id: string; name: string; english: string }[] => [],
);

/** What users have said in Chinese, as they have written it in English themselves. */
const translations = defineData(
  'sentences-in-english',
  (): { user_id: string; chinese: string; english: string }[] => [],
);

/** The id of a question for the English name of goods, or for English sentences, asked before some work: "english:mail:刹车片". */
export const englishQuestionId = (work: string, name = ''): string => `english:${work}:${name}`;
/** The work and the goods of such a question, '' for sentences; undefined for other questions. */
export function readEnglishQuestion(id: unknown): { work: string; name: string } | undefined {
  const [, work = '', name = ''] = /^english:(\w+):(.*)$/s.exec(String(id)) ?? [];
  return work ? { work, name } : undefined;
}

export const storeEnglishName = (world: World, user_id: string, name: string, english: string): void =>
  void world.get(englishNames).push({ user_id, name, english });

export function storeTranslation(world: World, user_id: string, chinese: string, words: string): void {
  if (!isLatin(words)) return;
  const english = words.replace(/^[a-z]/, (first) => first.toUpperCase()).replace(/[^.?!]$/, '$&.');
  world.get(translations).push({ user_id, chinese, english });
}
/** The user's English sentences by his Chinese words. */
export const translationsOf = (world: World, user_id: string): Trade['translations'] =>
  Object.fromEntries(
    world
      .get(translations)
      .filter((one) => one.user_id === user_id)
      .map(({ chinese, english }) => [chinese, english]),
  );

/** The goods that the user has named in English, the latest answer first. */
export const namedGoods = (world: World, user_id: string): Product[] =>
  world
    .get(englishNames)
    .filter((one) => one.user_id === user_id && isLatin(one.english) && one.english !== UNNAMED)
    .flatMap(({ name, english }) => [{ name, english }, ...pairsOf(name, english)])
    .map((one) => ({ ...goodsByName(one.name), ...one }))
    .toReversed();

/** The single goods of a list with their names: "牵引绳、胸背带" and "dog leashes and dog harnesses". */
function pairsOf(name: string, english: string): { name: string; english: string }[] {
  const [items, names] = [itemsOf(name), english.split(/, | and /)];
  return items.length > 1 && items.length === names.length
    ? items.map((item, at) => ({ name: item, english: names[at]! }))
    : [];
}

/** The names in "缓冲托辊的英文是 impact idlers". */
export const namesStatedIn = (texts: readonly string[]): Product[] =>
  texts.flatMap((text) =>
    [
      ...text.matchAll(
        /(?:另外|还有)?(\p{sc=Han}{2,10}?)的?英文名?(?:应该)?(?:是|叫|写成?)\s*[“"]?([a-z][A-Za-z '-]+[a-z])/gu,
      ),
    ].map(([, name = '', english = '']) => ({ ...goodsByName(name), name, english })),
  );

/** The goods with their names in `named`; the same list if it has none of them. */
export function withEnglishNames(goods: Trade['goods'], named: readonly Product[]): Trade['goods'] {
  const find = (wanted: string) => named.find(({ name }) => name === wanted)?.english;
  const nameOf = ({ name }: Product) => {
    const items = itemsOf(name);
    const names = items.flatMap((item) => find(item) ?? translateGoods(item) ?? []);
    return (
      find(name) ?? (items.some(find) && names.length === items.length ? listInEnglish(names) : undefined)
    );
  };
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
