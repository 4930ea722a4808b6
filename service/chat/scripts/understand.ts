import { withoutMarkets } from '../../prospects/markets';
import { isNoun, splitWords } from '../../trade/dictionary';
import { SUBJECT_EXAMPLES, WORK_EXAMPLES } from './examples';

/** Work that a user wants, and questions that he asks. */
export type Wish = keyof typeof WORK_EXAMPLES;
export type Subject = keyof typeof SUBJECT_EXAMPLES;

interface Understanding {
  /** What the text may ask for, the likeliest first. Meanings that are far less likely are left out. */
  meanings: (Wish | Subject)[];
  /** The user's words for the goods; '' if the text names none. */
  goods: string;
  /** The text resembles the examples only a little. */
  isGuess: boolean;
}

const EXAMPLES: Record<string, string> = { ...WORK_EXAMPLES, ...SUBJECT_EXAMPLES };
const MEANINGS = Object.keys(EXAMPLES) as (Wish | Subject)[];
export const isWish = (meaning: string): meaning is Wish => meaning in WORK_EXAMPLES;

/** A company's name: several words that begin with capital letters. */
export const COMPANY = /[A-ZÀ-Ý][\p{Script=Latin}&.'-]*(?: [A-Z&][\p{Script=Latin}&.()'-]*)+/u;
const NUMBER = /(?:\d[\d,.]*|[一两二三四五六七八九十几]+) ?(?=[家个封票条名人天台件岁月年])/g;
/** Splits a text into words. All companies and all numbers count as the same; countries are left out. */
const wordsOf = (text: string): string[] =>
  splitWords(
    withoutMarkets(text.replaceAll(new RegExp(COMPANY, 'gu'), '@'))
      .replaceAll(NUMBER, '#')
      .replaceAll(/[^\p{L}\p{N}@#○、%/-]+/gu, ' ')
      .trim(),
  );

/** The signs of a text, alone and with their neighbour. */
function featuresOf(words: readonly string[]): string[] {
  const signs = ` ${words.join('').toLowerCase()} `.match(/[a-z]+|./gu) ?? [];
  const features = signs.flatMap((sign, at) => [sign, sign + (signs[at + 1] ?? '')]);
  return [...new Set(features)].filter((feature) => feature.trim());
}

/** Stands for the occurrences that were not seen yet. */
const UNSEEN = 0.1;
const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
/** Counts in which examples each feature occurs (naive Bayes). */
function learn() {
  const examples = MEANINGS.flatMap((meaning, at) =>
    EXAMPLES[meaning]!.trim()
      .split(/[|\n]/)
      .map((text) => ({ at, words: wordsOf(text) })),
  );
  const known = new Map<string, number>();
  // "做" and "的" in "做○的" are no parts of a name.
  const besideGoods = new Set<string>();
  for (const { words } of examples)
    for (const [at, word] of words.entries()) {
      known.set(word.toLowerCase(), (known.get(word.toLowerCase()) ?? 0) + 1);
      if (words[at - 1] === '○' || words[at + 1] === '○') besideGoods.add(word.toLowerCase());
    }
  const sentences = new Map(examples.map(({ at, words }) => [words.join('').toLowerCase(), at]));
  const counts = new Map<string, number[]>();
  const totals = MEANINGS.map(() => 0);
  for (const { at, words } of examples)
    for (const feature of featuresOf(words)) {
      const count = counts.get(feature) ?? MEANINGS.map(() => 0);
      counts.set(feature, count);
      count[at]! += 1;
      totals[at]! += 1;
    }
  const all = sum(totals);
  const share = (count: number, total: number) => Math.log((count + UNSEEN) / (total + UNSEEN * counts.size));
  const rarest = Math.log(examples.length + 1);
  const features = new Map(
    [...counts].map(([feature, count]) => {
      const total = sum(count);
      const rarity = rarest - Math.log(total);
      const votes = count.map(
        (own, at) => rarity * (share(own, totals[at]!) - share(total - own, all - totals[at]!)),
      );
      return [feature, { rarity, votes }];
    }),
  );
  return { sentences, known, besideGoods, features, rarest };
}
let learned: ReturnType<typeof learn> | undefined;

/** Lower scores are chance. */
const LEAST = -1.5;
/** A text with a lower score is only a guess. */
const SURE = 0.8;
/** Meanings this far below the best one are left out. */
const FAR = 2;

/** Joins the parts of a name or list. */
const JOINT = /^[ 、和与及]$/;

/** How well the words fit each meaning. `replaced` words were taken for goods, which is unlikely for known ones. */
function rate(words: readonly string[], replaced: readonly string[] = []): number[] {
  const { sentences, known, features, rarest } = (learned ??= learn());
  const scores = MEANINGS.map(() => 0);
  let weight = 0;
  for (const name of featuresOf(words)) {
    const feature = features.get(name);
    weight += (feature?.rarity ?? rarest) ** 2;
    feature?.votes.forEach((vote, at) => (scores[at]! += vote));
  }
  const doubt = replaced
    .filter((word) => !JOINT.test(word))
    .reduce((total, word) => total + Math.log(1 + (known.get(word.toLowerCase()) ?? 0)), 0);
  // The very sentence of an example leaves no doubt.
  const same = sentences.get(words.join('').toLowerCase());
  return scores.map((score, at) => score / Math.sqrt(weight || 1) - doubt + (at === same ? 2 * FAR : 0));
}

const MAX_WORDS_OF_GOODS = 8;
/** The parts of a text that may name goods, as positions of their first word and after their last one. */
function possibleGoods(words: readonly string[]): [from: number, to: number][] {
  const { sentences, known, besideGoods } = (learned ??= learn());
  const isBlank = (at: number) =>
    words[at] === ' ' && !/[\da-z]$/i.test(words[at - 1] ?? '') && !/^[a-z]/i.test(words[at + 1] ?? '');
  const isPart = (word = '') =>
    JOINT.test(word) || !(besideGoods.has(word.toLowerCase()) || /^[#@○]?$/.test(word));
  const isKnown = (word = ' ') => known.has(word.toLowerCase()) || /^[ 、#@○]$/.test(word);
  if (words.includes('○') || sentences.has(words.join('').toLowerCase())) return [];
  return words.flatMap((first, from) => {
    const parts: [number, number][] = [];
    const before = words[from - 1] === ' ' && !isBlank(from - 1) ? from - 2 : from - 1;
    if (JOINT.test(first) || !isKnown(words[before])) return parts;
    for (let to = from + 1; to <= Math.min(words.length, from + MAX_WORDS_OF_GOODS); to += 1) {
      const last = words[to - 1] ?? '';
      if (!isPart(last) || isBlank(to - 1)) break;
      const after = words[to] === ' ' && !isBlank(to) ? to + 1 : to;
      const name = words.slice(from, to).join('');
      // A single capitalised word is the name of a person or a company.
      const isName =
        /\p{L}{2}/u.test(name) && !/什么|怎么|多少|哪|不到/.test(name) && !/^[A-ZÀ-Ý]\p{Ll}+$/u.test(name);
      if (isName && isKnown(words[after]) && !JOINT.test(last) && (last.length === 1 || isNoun(last)))
        parts.push([from, to]);
    }
    return parts;
  });
}

/** What a correction denies last: "我们做的是水泵不是水管". */
const DENIED = /(?<=是[^，。！？,!?]+)(?<!是)不是[^，。！？,!?]+$/u;
/** Longer texts tell their wish at the beginning. */
const MAX_LENGTH = 160;

/** Texts are read again with each answer. */
const understood = new Map<string, Understanding>();
const MAX_UNDERSTOOD = 5000;

/**
 * Understands a text as the examples that it resembles most. Goods are the words whose replacement by ○ makes it most similar.
 */
export function understand(text: string): Understanding {
  const known = understood.get(text);
  if (known) return known;
  const result = compare(text);
  if (understood.size > MAX_UNDERSTOOD) understood.clear();
  understood.set(text, result);
  return result;
}

/** Remarks need no answer of their own if they are only a guess, or if a request follows: "你好，找客户". */
export const REMARKS = new Set<string | undefined>(
  'greeting thanks noted stop about complaint other'.split(' '),
);

/** "有CE认证" is a statement, "要什么认证" a question. */
const QUESTION = /[?？吗]|什么|怎么|如何|多少|哪|了解/;
/** A request or question after a remark or a statement: "我们做拉链，找服装厂". The goods are those of the statement. */
function requestAfter(text: string): Understanding | undefined {
  const [, first = '', rest = ''] = /^([^，。！？,!?\n]+)[，。！？,!?\s]+(.{3,})$/su.exec(text) ?? [];
  if (!rest) return undefined;
  const { sentences } = (learned ??= learn());
  if (REMARKS.has(MEANINGS[sentences.get(wordsOf(first).join('').toLowerCase()) ?? -1]))
    return understand(rest);
  const opening = understand(first);
  if (opening.isGuess || opening.meanings[0] !== 'about') return undefined;
  const request = understand(rest);
  const [wish = ''] = request.meanings;
  const asks = !request.isGuess && (isWish(wish) || QUESTION.test(rest));
  return asks ? { ...request, goods: opening.goods || request.goods } : undefined;
}

function compare(text: string): Understanding {
  const request = requestAfter(text);
  if (request) return request;
  const words = wordsOf(text.slice(0, MAX_LENGTH).replace(DENIED, ''));
  let [scores, goods] = [rate(words), ''];
  for (const [from, to] of possibleGoods(words)) {
    const part = words.slice(from, to);
    const others = rate([...words.slice(0, from), '○', ...words.slice(to)], part);
    if (Math.max(...others) > Math.max(...scores)) [scores, goods] = [others, part.join('')];
  }
  const best = Math.max(...scores);
  const meanings = MEANINGS.map((meaning, at) => ({ meaning, score: scores[at] ?? 0 }))
    .filter(({ score }) => score > LEAST && score > best - FAR)
    .toSorted((one, other) => other.score - one.score)
    .map(({ meaning }) => meaning);
  return { meanings, goods, isGuess: best < SURE };
}
