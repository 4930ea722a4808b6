import { toNumber } from '../edit-requests/read-request';
import { fill, type Values } from '../outreach/texts/sentence';
import { listInEnglish } from './goods';
import lines from './other-names.txt?raw';
import { cityIn, cityInEnglish } from './places';
import { POWERS } from './sentences';
import { KIND_NAMES, partInEnglish, read } from './words';

const EMPTY_WORDS = String.raw`[每单一][个只台件套把条张双]|只(?=能|收)|可以?|能够?(?!不能)|(?<!们)是|[的都也还有很会吧哦呢]`;
const PEOPLE = String.raw`(?:我们?家?|咱们?|我司|他们?|对方|(?<=^|[给帮让跟对和为按替由])客户(?![是在多主都很有大]))(?!.{0,2}(?:[付出担掏供]|贴(?![牌标])))`;
/** Words that hardly change the meaning of a clause. */
export const FILLERS = new RegExp(`${PEOPLE}|${EMPTY_WORDS}|了`, 'g');
/** Between the names of a wording there are more of them, but who does something must stay: "条码客户提供". */
const OTHERS = String.raw`(?<![发给寄诉])(?:我们?家?|咱们?|我司)(?:这[边里])?|(?<=[给发寄让请叫烦诉问跟帮为按替送])(?:他们?|对方|客户)|(?:他们?|客户)(?=自己|要?的)|了(?!$)|[把就先啊呀嘛哈]|已经?|一下|的话|目前|现在|其实|一般|基本上?|而且|另外|不过|但是?|谢谢|直接|应该|[\s：:#]`;
const FILLER = new RegExp(`${OTHERS}|${EMPTY_WORDS}`, 'y');
/** Not part of fixed names: "IP67", "95 折", "40 尺柜". */
const DIGITS = String.raw`(?<![a-z\d.])\d[\d.,]*(?:\s*[-–~至到]\s*\d[\d.,]*)?(?![\d.,]*\s*(?:折|尺|hq|gp))\s*[千万亿]?`;
const NUMERALS =
  '[一二两三四五六七八九十]+[千万]?(?=[个多来]*[年月天周款层种条单次岁遍级秒节米吨国家项人名位台档倍道块柜色点%]|个?(?:星期|礼拜)|小时|公里|分钟|件套|[台件套箱]以上|平[方米]?|公顷)|[二两三四五六七八九十]+(?=[件个只条张片瓶盒把支根箱])';
/** What may stand for # in a wording: nothing in "一件代发", all numbers in "三年质保", and only the second one in "一次飞 30 分钟". */
export const NUMBERS = ['(?!)', `${DIGITS}|${NUMERALS}`, DIGITS].map((pattern) => new RegExp(pattern, 'gi'));
const NUMBER = new RegExp(`${DIGITS}|${NUMERALS}`, 'y');
export const numberInEnglish = (words: string): string => {
  const [, figures = '', power = ''] = /^(.+?)\s*([千万亿]?)$/.exec(words) ?? [];
  const factor = POWERS[power];
  if (!factor && /^\d/.test(figures))
    return figures
      .replace(/\s*[-~至到]\s*/, '–')
      .replaceAll(/(?<![\d.])\d{5,8}(?!\d)/g, (digits) => Number(digits).toLocaleString('en-US'));
  return (toNumber(figures.replaceAll(',', '')) * (factor ?? 1)).toLocaleString('en-US');
};
/** Names the numbers: "#, then #" becomes "{number1}, then {number2}". */
export function nameNumbers(text: string): string {
  let count = 0;
  return text.replaceAll(/#(\d?)/g, (_, at: string) => `{number${at || (count += 1)}}`);
}
/** A name in a text, or words of which one must stand there. */
type Sign = string | string[];
/** The parts of a wording, in which "(发/寄)" are alternatives. */
const PHRASES = /\{\w+\}|\(.*?\)|[^{(]+/g;
export const signsOf = (wording: string, parts = /\{\w+\}|\(.*?\)|./gu): Sign[] =>
  (nameNumbers(wording).toLowerCase().match(parts) ?? []).map((part) =>
    part.startsWith('{') ? part : part.replaceAll(/[()]/g, '').split('/'),
  );
const isMaterial = (text: string) => GROUPS.get('onematerial')!.some(([[words]]) => words?.[0] === text);
/** "软管和支架", but not "橡木的桌腿" and "蒸笼量杯饭勺". */
export function partNamed(text: string): string | undefined {
  const names = text.split(/[、和与及跟]/).map((name) => (/的/.test(name) ? undefined : partInEnglish(name)));
  return names.every((name) => name && !/( .*){4}/.test(name)) && !isMaterial(text)
    ? listInEnglish(names as string[])
    : undefined;
}
/** Names that stay as they are: standards, "PN16", tracking numbers, and booths. */
const SPELLED: Record<string, RegExp> = {
  latin: /^[a-z]+(?:-[a-z]+)?$/,
  person: /^[a-z]+$/,
  standard:
    /^((aama|en|astm|ansi|din|jis|bs|as|iec|sae|api|ul|iso|gb)[a-z]?[\d.-]+|bifma|dot|ece|cpsia|prop65)$/,
  code: /^(?:[a-z]+-?\d[\d.]*|\d{7,}|\d+(?:\.\d)?[a-z]\d+)$/,
  ref: /^(?=.*\d)[a-z\d][a-z\d./-]*[a-z\d]$|^\d{3,}(?: \d{3,})+$/,
  serial: /^[a-z]+[-/]?\d[a-z\d-]*$/,
  name: /^[a-z]{2,}(?: [a-z\d]{2,})*$/,
  email: /^[\w.-]+@[\w.-]+\.[a-z]{2,}$/,
};
/** `typed` has the user's capitals. */
function translate(name: string, text: string, typed = text): string | undefined {
  if (name === 'part') return partNamed(text);
  if (name === 'modifier') return KIND_NAMES.get(text);
  // "浙江宁波市", but not "利雅得参加展会"
  const region = text.replaceAll(/[省市]/g, '').replace(cityIn(text), '');
  const city = name === 'city' && region === cityIn(region) && cityInEnglish(text);
  if (city || !SPELLED[name]?.test(text)) return city || undefined;
  if (typed !== text || text.includes('@')) return typed;
  if (name === 'standard') return text.toUpperCase().replace(/^([A-Z]{2,})(?=\d)/, '$1 ');
  // "CES", but "Gulfood"
  return name === 'person' || /^[a-z]{5}/.test(text)
    ? text.replaceAll(/\b[a-z]/g, (first) => first.toUpperCase())
    : text.toUpperCase();
}
export type Phrase = readonly [signs: Sign[], english: string];
/** Phrases by the name of their group, which can contain other names: "{date}前" is "by {date}". */
export const readGroups = (text: string): Map<string, Phrase[]> =>
  new Map(
    text.split('\n\n').map((group) => {
      const phrases = [...read(group)].flatMap(([wordings, english]) =>
        wordings.split('|').map((wording): Phrase => [signsOf(wording, PHRASES), nameNumbers(english)]),
      );
      return [/\[(.+)\]/.exec(group)![1]!, phrases];
    }),
  );
const GROUPS = readGroups(lines);

/** Words at a place in a text: where they end, and their English. */
type Reading = readonly [end: number, english: string];
type Readings = Generator<[end: number, names: Values], undefined>;
/** Reads signs from a place in a text on. */
function readerOf(typed: string) {
  const text = typed.toLowerCase();
  const known = new Map<string, Reading[]>();
  const endOf = (pattern: RegExp, at: number): number | undefined => {
    pattern.lastIndex = at;
    return pattern.test(text) ? pattern.lastIndex : undefined;
  };
  function readName(name: string, at: number): Reading[] {
    const last = name === 'number' && endOf(NUMBER, at);
    if (last) return [[last, numberInEnglish(text.slice(at, last))]];
    if (name === 'rest') return [[text.length, text.slice(at)]];
    const ends = Array.from(text.slice(at, at + (SPELLED[name] ? 30 : 14)), (_, length) => at + length + 1);
    return (GROUPS.get(name) ?? [])
      .flatMap(([signs, english]) =>
        Array.from(readSigns(signs, at), ([end, names]): Reading => [end, fill(english, names)]),
      )
      .toSorted(([one], [other]) => other - one)
      .concat(ends.map((end) => [end, translate(name, text.slice(at, end), typed.slice(at, end)) ?? '']))
      .filter(([, english]) => english);
  }
  function readSign(sign: Sign, at: number): Reading[] {
    if (typeof sign !== 'string')
      return sign.flatMap((words) => (text.startsWith(words, at) ? [[at + words.length, ''] as const] : []));
    const readings = known.get(sign + at) ?? readName(sign.replaceAll(/[^a-z]/g, ''), at);
    known.set(sign + at, readings);
    return readings;
  }
  /** All ways to read signs from a place on. The `adverbs` of a whole text may stand anywhere in it. */
  function* readSigns(signs: Sign[], at: number, adverbs?: string[], index = 0): Readings {
    const sign = signs[index];
    const isWhole = at === text.length && adverbs?.every((adverb) => adverb.endsWith('?}'));
    if (sign === undefined && (!adverbs || isWhole)) yield [at, {}];
    for (const [end, english] of sign === undefined ? [] : readSign(sign, at))
      for (const [last, names] of readSigns(signs, end, adverbs, index + 1))
        yield [last, typeof sign === 'string' ? { [/\w+/.exec(sign)![0]]: english, ...names } : names];
    const next = (adverbs ?? (index && sign)) && endOf(FILLER, at);
    if (next) yield* readSigns(signs, next, adverbs, index);
    for (const adverb of adverbs ?? []) {
      const others = adverbs!.filter((other) => other !== adverb);
      if (readSign(adverb, at).length) yield* readSigns([adverb, ...signs.slice(index)], at, others);
    }
  }
  return readSigns;
}
/** Finds the names that stand in a text with one of the wordings of `claims.txt`: "{part}用{material}做的" for "手柄用橡木做的". */
export function namesIn(text: string) {
  const readSigns = readerOf(text);
  return (signs: Sign[], adverbs: string[]) => readSigns(signs, 0, adverbs).next().value?.[1];
}
/** Finds the first of some phrases that a text contains, with its English. */
export function phraseIn(text: string, phrases: readonly Phrase[]) {
  const readSigns = readerOf(text);
  for (const [signs, english] of phrases)
    for (let start = 0; start < text.length; start += 1) {
      const [found] = [...readSigns(signs, start)].toSorted(([one], [other]) => other - one);
      if (found) return { start, end: found[0], english: fill(english, found[1]) };
    }
  return undefined;
}
