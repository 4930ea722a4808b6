import { patternOf } from '../edit-requests/patterns';
import { partsOf } from '../edit-requests/read-request';
import { defineData, type World } from '../core';
import type { Trade } from './example';
import { findStatedGoods } from './find-goods';
import { englishName, goodsByName, isLatin, itemsOf, listInEnglish, UNNAMED, type Product } from './goods';
import { companyNameInEnglish, personInEnglish, readNames } from './names-in-english';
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

/** Asked for the signature of mails, in the same form as the English of sentences. */
export const SENDER = '署名写谁？例如 Lily Chen';
export const COMPANY = '公司的英文名怎么写？例如 Ningbo Bright Tools Co., Ltd.';
/** Asked there for the answer to a buyer's question that the user has left open. */
export const questionFor = (question: string): string => `对方问的“${question}”怎么答？空着就写稍后答复`;
/** Whether the assistant asks these words as they are, and not for their English. */
export const isOwnQuestion = (words: string): boolean => /(?:写谁|怎么[写答])？./.test(words);
const inCapitals = (text: string) => text.replaceAll(/(?<![\w’'])[a-z]/g, (first) => first.toUpperCase());
/** Undefined if the words cannot be written in English. */
function writeAnswer(question: string, words: string): string | undefined {
  if (question === SENDER) return personInEnglish(inCapitals(words));
  if (!isLatin(words)) return question === COMPANY ? companyNameInEnglish(words) : undefined;
  return question === COMPANY ? inCapitals(words) : words;
}
export function storeTranslations(
  world: World,
  user_id: string,
  typed: Readonly<Record<string, string>>,
): void {
  for (const [chinese, words] of Object.entries(typed)) {
    const english = writeAnswer(chinese, words.trim());
    if (english) world.get(translations).push({ user_id, chinese, english });
  }
}
/** The names for signatures in "署名用 Lily Chen，公司英文名是 Bright Harbor Co., Ltd.". */
export function signedIn(text: string): Record<string, string> {
  const { contact = '', english = '' } = readNames(partsOf(text));
  return { [SENDER]: contact, [COMPANY]: english };
}
/** The user's English sentences by his Chinese words. */
export const translationsOf = (world: World, user_id: string): Trade['translations'] =>
  Object.fromEntries(world.ownedBy(translations, user_id).map(({ chinese, english }) => [chinese, english]));

/** The goods whose English name the user was asked for, the latest answer first. Those that he cannot name are `UNNAMED`. */
const namedGoods = (world: World, user_id: string): Product[] =>
  world
    .ownedBy(englishNames, user_id)
    .map(({ name, english }) => ({ name, english: isLatin(english) ? english : UNNAMED }))
    .flatMap(({ name, english }) => [{ name, english }, ...pairsOf(name, english)])
    .map((one) => ({ ...goodsByName(one.name), ...one }))
    .toReversed();

/** Whether the user must be asked for the English name of goods. */
export const lacksEnglishName = (goods: Product, known: readonly Product[]): boolean =>
  englishName(goods, known) === UNNAMED &&
  !known.some(({ name, english }) => name === goods.name && english === UNNAMED);

/** The single goods of a list with their names: "牵引绳、胸背带" and "dog leashes and dog harnesses". */
function pairsOf(name: string, english: string): { name: string; english: string }[] {
  const [items, names] = [itemsOf(name), english.split(/, | and /)];
  return items.length > 1 && items.length === names.length
    ? items.map((item, at) => ({ name: item, english: names[at]! }))
    : [];
}

const STATED_NAME = patternOf('stated name');
/** The names in these texts. Without Chinese words for the goods, `name` is their former English name, or '' for all that the user sells. */
export const namesStatedIn = (texts: readonly string[]): Product[] =>
  texts.flatMap((text) =>
    Array.from(text.matchAll(STATED_NAME), ([, words = '', former, english = '']) => {
      const name = /产品|我们/.test(words) ? '' : words || (findStatedGoods(text)?.name ?? '');
      return { ...goodsByName(''), name: former ?? name, english };
    }),
  );
/** What the user calls his and other goods in English, the latest name first: what he has `stated`, then what he was asked for. */
export function namesFor(world: World, user_id: string, goods: Trade['goods'], stated: readonly Product[]) {
  const named = [...stated, ...namedGoods(world, user_id)];
  return named.map((one) => {
    const isCalled = ({ english }: Product) => english.toLowerCase() === one.name;
    const own = goods.find(isCalled) ?? (one.name && !named.some(isCalled) ? one : goods[0]);
    // A single name is that of the first goods.
    const [first = ''] = / and |,/.test(one.english) ? [own.name] : itemsOf(own.name);
    return { ...one, name: /\p{sc=Han}/u.test(one.name) ? one.name : first };
  });
}

/** Goods with the English name that the user has given them in `named`, if any. */
export function withEnglishName(product: Product, named: readonly Product[]): Product {
  const find = (wanted: string) =>
    named.find(({ name, english }) => name === wanted && english !== UNNAMED)?.english;
  const items = itemsOf(product.name);
  const names = items.flatMap((item) => find(item) ?? translateGoods(item) ?? []);
  const list = items.some(find) && names.length === items.length ? listInEnglish(names) : product.english;
  return { ...product, english: find(product.name) ?? list };
}

/** The English name in brackets after the Chinese one in a text: "鲜花饼（flower cakes）". */
export const englishBeside = (name: string, text: string): string | undefined =>
  text
    .split(name)
    .slice(1)
    .flatMap((after) => IN_BRACKETS.exec(after)?.[1] ?? [])[0];
const IN_BRACKETS = /^\s*[（(/]\s*(?:英文名?[:：]?\s*)?(?!OEM|ODM|MOQ|FOB)([A-Za-z][A-Za-z' -]{2,40}[a-z])/;
