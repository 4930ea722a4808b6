import { toNumber } from '../edit-requests/read-request';
import { fill, type Sentence, type Values } from '../outreach/texts/sentence';
import { inSingular, isPlural } from './agreement';
import lines from './claims.txt?raw';
import type { Trade } from './example';
import { englishName } from './goods';
import { OTHER_NAMES } from './other-names';
import { POWERS } from './sentences';
import { translateGoods } from './words';

/**
 * What exporters say in mails, in English, with the Chinese ways of saying it. # stands for a number, ○ for the goods, words in
 * braces for `OTHER_NAMES`.
 */
const CLAIMS = lines
  .trim()
  .split('\n')
  .map((line) => line.split('\t'))
  .map(([chinese = '', english = '']) => ({ wordings: chinese.split('|'), english }));
/** Names the numbers: "#, then #" becomes "{number1}, then {number2}". */
function nameNumbers(text: string): string {
  let count = 0;
  return text.replaceAll(/#(\d?)/g, (_, at: string) => `{number${at || (count += 1)}}`);
}
/** For translations into Chinese. */
export const CLAIM_SENTENCES: readonly Sentence[] = CLAIMS.flatMap(
  ({ wordings: [wording = ''], english }) => {
    const chinese = nameNumbers(wording).replaceAll('○', '{goods}');
    return [...new Set([english, inSingular(english)])].map((text): Sentence => [
      nameNumbers(text),
      `${chinese}。`,
    ]);
  },
);

/** "再加一句：" */
const REQUEST =
  /(?:[再也要]|记得|别忘了?)?(?:再|加上|加(?=一[句条点下])|(?<=[再也要请得了里面中])加(?![厚长宽大])|补[上充]?|写[上进]?去?|提[到提]|提一下|说明?|强调|突出|告诉|注明|讲讲?)(?:一[句条点下]|清楚)?|第.封(?:邮件|信)?|(?![#%])[\s\p{P}○]/gu;
/** Words that hardly change the meaning of a clause. */
const FILLERS =
  /(?:我们?家?|咱们?|我司|他们?|对方|(?<=^|[给帮让跟对和为按替由])客户(?![是在多主都很有大]))(?!.{0,2}(?:[付出担掏供]|贴(?![牌标])))|[每单一][个只台件套把条张双]|[两\d]+[个只件套把条款](?=样)|只(?=能|收)|可以?|能够?(?!不能)|(?<!们)是|[的都也还了有很会吧哦呢]/g;
function keyOf(text: string): string {
  const words = text
    .toLowerCase()
    .replaceAll(REQUEST, '')
    .replaceAll(/美金|(?<=#)刀/g, '美元')
    .replaceAll('公分', '厘米')
    .replaceAll('她', '他');
  const key = words.replaceAll(FILLERS, '').replaceAll(/(?<=#)[条只把张支根个块枚片]/g, '件');
  return key.length > 1 ? key : words;
}

/** Not part of fixed names: "IP67", "95 折", "40 尺柜". */
const DIGITS = String.raw`(?<![a-z\d.])\d[\d.,]*(?:\s*[-–~至到]\s*\d[\d.,]*)?(?![\d.,]*\s*(?:折|尺|hq|gp))\s*[千万亿]?`;
const NUMERALS =
  '[一二两三四五六七八九十]+[千万]?(?=[个多]*[年月天周款层种条次岁遍级秒节米吨国家项人名位台档倍道块柜%]|小时|公里|分钟|件套|[台件套箱]以上)|[二两三四五六七八九十]+(?=[件个只条张片瓶盒把支根])';
/** What may stand for # in a wording: nothing in "一件代发", all numbers in "三年质保", and only the second one in "一次飞 30 分钟". */
const NUMBERS = ['(?!)', `${DIGITS}|${NUMERALS}`, DIGITS].map((pattern) => new RegExp(pattern, 'gi'));
const numberInEnglish = (words: string): string => {
  const [, figures = '', power = ''] = /^(.+?)\s*([千万亿]?)$/.exec(words) ?? [];
  const factor = POWERS[power];
  if (!factor && /^\d/.test(figures))
    return figures
      .replace(/\s*[-~至到]\s*/, '–')
      .replaceAll(/(?<![\d.])\d{5,}/g, (digits) => Number(digits).toLocaleString('en-US'));
  return (toNumber(figures.replaceAll(',', '')) * (factor ?? 1)).toLocaleString('en-US');
};

let sentences: Map<string, string> | undefined;
/** The English sentences by wording. */
const getSentences = () =>
  (sentences ??= new Map(
    // The first of two lines with the same wording counts.
    CLAIMS.toReversed().flatMap(({ wordings, english }) =>
      wordings.map((wording) => [keyOf(wording), english] as const),
    ),
  ));

/** How many numbers a sentence takes from the clause: two for "#2 hours". */
const countNumbers = (english: string) =>
  Math.max(0, ...Array.from(english.matchAll(/#(\d?)/g), ([, at], before) => Number(at) || before + 1));

/** "八音盒" for "手摇八音盒", but not "电机" for "发电机". */
const shortNameIn = (text: string, name: string): string =>
  Array.from(name, (_, at) => name.slice(at)).find(
    (end) =>
      end.length > 1 &&
      text.includes(end) &&
      (translateGoods(name) ?? '').endsWith(translateGoods(end) ?? ''),
  ) ?? name;

const LIMITS: [words: RegExp, english: string][] = [
  [/以上|不低于|至少|起码/, 'at least'],
  [/以[下内]|不超过|不高于/, 'no more than'],
];
/** Adds the limit that the wording of a claim does not have: "a germination rate of at least 92%". */
function addLimit(english: string, clause: string): string {
  const limit = LIMITS.find(([words]) => words.test(clause))?.[1];
  return limit && !/\b(?:least|most|than|over|more|up|within)\b/.test(english)
    ? english.replace(/(?<=\b(?:of|takes?|contains?|withstands?|lasts?|for|lead time is) )(?=#)/, `${limit} `)
    : english;
}

type Named = Pick<Trade, 'goods' | 'englishNames'> & Partial<Pick<Trade, 'translations'>>;

/** A clause with a known wording, or with a similar one, as an English sentence. */
function translateClaim(
  clause: string,
  { goods, englishNames }: Named,
  find: (text: string) => string | undefined,
) {
  const plain = goods
    .reduce((text, { name }) => text.replaceAll(shortNameIn(text, name), '○'), clause)
    .replaceAll(/百分之([\d.]+|[一二三四五六七八九十]+)/g, '$1%');
  const [found] = NUMBERS.flatMap((pattern) => {
    const numbers = plain.match(pattern) ?? [];
    const english = find(plain.replaceAll(pattern, '#'));
    // Another number would be lost, or stand in the wrong place.
    return english && countNumbers(english) === numbers.length ? { english, numbers } : [];
  });
  if (!found) return undefined;
  const { english, numbers } = found;
  const name = englishName(goods[0], englishNames);
  let count = 0;
  // "可以激光刻字" is an offer, "激光刻字" describes the goods.
  const isOffer = /可(?![靠爱])|(?<![智节功性])能/.test(clause);
  return addLimit(isPlural(name) ? english : inSingular(english), clause)
    .replace(isOffer ? /(?<=^Our \{goods\}) are (?=\S+ed\b|made\b)/ : '', isOffer ? ' can be ' : '')
    .replaceAll(/#(\d?)/g, (_, at: string) => numberInEnglish(numbers[at ? Number(at) - 1 : count++] ?? ''))
    .replaceAll('{goods}', name)
    .replaceAll(/USD \d+\.\d(?!\d)/g, '$&0')
    .replaceAll(/\b1 (\p{Ll}+)s\b/gu, '1 $1')
    .replaceAll(/\ba (?=[aei]|o(?!ne)|8|11\b|18\b)/g, 'an ')
    .replace(/down to -(\d+)–/, 'from -$1 to ');
}
/** "500 件" alone says nothing. */
const findExactly = (text: string) =>
  /^#?.?$/u.test(keyOf(text)) ? undefined : getSentences().get(keyOf(text));

const ownLength = (wording: string) => wording.replaceAll(/\{\w+\}/g, '').length;
/** Wordings with other names, the most specific first. */
const PATTERNS = CLAIMS.flatMap(({ wordings, english }) =>
  wordings.filter((wording) => wording.includes('{')).map((wording) => ({ wording, english })),
)
  .toSorted((one, other) => ownLength(other.wording) - ownLength(one.wording))
  .map(({ wording, english }) => {
    const filler = `(?:${FILLERS.source})*?`;
    const signs = Array.from(wording.matchAll(/\{(\w+)\}|./gu), ([sign, name]) =>
      name ? `(?<${name}>${OTHER_NAMES[name]!.pattern})` : sign,
    );
    const pattern = [`(?:${REQUEST.source})*?`, ...signs, '$'].join(filler);
    // Most clauses lack one of the other words.
    const words = new Set(wording.toLowerCase().replaceAll(/\{\w+\}/g, ''));
    return { words: [...words], pattern: new RegExp(`^${pattern}`, 'iu'), english };
  });
function findWithNames(text: string): string | undefined {
  const plain = text.toLowerCase().replaceAll(/\s/g, '');
  for (const { words, pattern, english } of PATTERNS) {
    if (!words.every((word) => plain.includes(word))) continue;
    const names = Object.entries(pattern.exec(plain)?.groups ?? {}).map(([name, found]) => {
      const { translate } = OTHER_NAMES[name]!;
      return [name, translate(found) ?? translate(found.replaceAll(FILLERS, ''))];
    });
    if (!names.length || names.some(([, name]) => !name)) continue;
    const values: Values = { goods: '{goods}', ...Object.fromEntries(names) };
    return fill(isPlural(values['part'] ?? 'parts') ? english : inSingular(english, 'The {part}'), values);
  }
  return undefined;
}

/**
 * Writes what the user says about his goods or terms as an English sentence: his own, else a known claim. Undefined if there is
 * nothing like it.
 */
export const claimInEnglish = (clause: string, trade: Named): string | undefined =>
  trade.translations?.[clause] ??
  translateClaim(clause, trade, findExactly) ??
  translateClaim(clause, trade, findWithNames) ??
  translateClaim(clause, trade, (text) =>
    findExactly(LIMITS.reduce((rest, [words]) => rest.replace(words, ''), text)),
  );

interface Claim {
  clause: string;
  /** Undefined if there is no English for the clause. */
  english: string | undefined;
}
/** What clauses say; two belong together if they are known together: "定金 30%，余款发货前付". */
export function readClaims([clause, ...rest]: readonly string[], trade: Trade): Claim[] {
  if (clause === undefined) return [];
  // "可以，500 件" is two answers.
  const addsWords = rest[0] !== undefined && keyOf(clause + rest[0]) !== keyOf(rest[0]);
  const both = addsWords && translateClaim(clause + rest[0], trade, findExactly);
  if (both) return [{ clause: `${clause}，${rest[0]}`, english: both }, ...readClaims(rest.slice(1), trade)];
  return [{ clause, english: claimInEnglish(clause, trade) }, ...readClaims(rest, trade)];
}
