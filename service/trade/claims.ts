import { changesOf, patternOf } from '../edit-requests/patterns';
import { contentOf, toNumber } from '../edit-requests/read-request';
import { fill, rowsOf, type Sentence } from '../outreach/texts/sentence';
import { inSingular, isPlural } from './agreement';
import lines from './claims.txt?raw';
import type { Trade } from './example';
import { nameOfOwn } from './goods';
import { FILLERS, nameNumbers, namesIn, numberInEnglish, NUMBERS, partNamed, signsOf } from './other-names';
import synonyms from './synonyms.txt?raw';
import { sentenceOf } from './typed-english';
import { translateGoods } from './words';

/**
 * What exporters say in mails, in English, with the Chinese ways of saying it. # stands for a number, ○ for the goods, words in
 * braces for names (`other-names.ts`).
 */
const CLAIMS = rowsOf(lines).map(([chinese = '', english = '']) => ({
  wordings: chinese.split('|'),
  english,
}));
const ownLength = (english: string): number => english.replaceAll(/\{\w+\??\}/g, '').length;
/** For translations into Chinese. */
export const CLAIM_SENTENCES: readonly Sentence[] = CLAIMS.toSorted(
  (one, other) => ownLength(other.english) - ownLength(one.english),
).flatMap(({ wordings: [first = ''], english }) => {
  const wording = nameNumbers(first)
    .replaceAll('○', '{goods}')
    .replaceAll(/\(([^/)]*).*?\)/g, '$1');
  const adverbs = (english.match(/\{(?!goods)\w+\}/g) ?? []).filter((name) => !first.includes(name));
  const plain = english.replaceAll(/ \{\w+\?\}/g, '');
  const chinese = english.endsWith('?') ? `${wording.replace(/^问(?:他们?)?/, '')}？` : `${wording}。`;
  return [...new Set([plain, inSingular(plain)])].map((text): Sentence => [
    nameNumbers(text),
    adverbs.join('') + chinese,
  ]);
});

const REQUEST = patternOf('request');
/** "问一下她" and "问一下您" are "问他", "68x45" is "68*45". */
const simplify = (text: string): string =>
  text
    .toLowerCase()
    .replaceAll(/[她您你]/g, '他')
    .replaceAll(/\b([tldo])\/([tcpa])\b/g, '$1$2')
    .replaceAll(/问(?:问(?!题)|一?[下句声])+/g, '问')
    .replaceAll(/(?<=\d)[x×](?=\d)/g, '*');
function keyOf(text: string): string {
  const words = simplify(text)
    .replaceAll(REQUEST, '')
    .replaceAll(/美金|(?<=#)刀/g, '美元')
    .replaceAll('公分', '厘米');
  const key = words.replaceAll(FILLERS, '').replaceAll(/(?<=#)[条只把张支根个块枚片]/g, '件');
  return key.length > 1 ? key : words;
}

const WORDINGS = CLAIMS.flatMap(({ wordings, english }) => wordings.map((wording) => ({ wording, english })));
const hasNames = ({ wording, english }: (typeof WORDINGS)[number]): boolean =>
  /[{(]/.test(wording) || /\{(?!goods)/.test(english);
/** The English sentences by wording. The first of two lines with the same wording counts. */
const SENTENCES = new Map(
  WORDINGS.filter((one) => !hasNames(one))
    .toReversed()
    .map(({ wording, english }) => [keyOf(wording), english]),
);

/** Words that say hardly anything, then those that say the same: the first one stands for the others. */
const SAME_WORDS = new Map(
  synonyms
    .trim()
    .split('\n')
    .flatMap((line, at) => line.split(' ').map((word, _, [first = '']) => [word, at ? first : ''] as const)),
);
const SAME_WORD = new RegExp(
  `(?<!不)(?:${[...SAME_WORDS.keys()].toSorted((one, other) => other.length - one.length).join('|')})(?!不)`,
  'g',
);
const roughKeyOf = (text: string): string =>
  keyOf(text).replaceAll(SAME_WORD, (word) => SAME_WORDS.get(word)!);
/** The same sentences by rough wording, without those that then mean several things. */
const SIMILAR = new Map<string, string>();
for (const [key, english] of SENTENCES) {
  const rough = roughKeyOf(key);
  SIMILAR.set(rough, (SIMILAR.get(rough) ?? english) === english ? english : '');
}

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

const LIMITS = changesOf('limit');
/** Adds the limit that the wording of a claim does not have: "a germination rate of at least 92%". */
function addLimit(english: string, clause: string): string {
  const limit = LIMITS.find(([words]) => words.test(clause))?.[1];
  return limit && !/\b(?:least|most|than|over|more|up|within)\b/.test(english)
    ? english.replace(/(?<=\b(?:of|takes?|contains?|withstands?|lasts?|for|lead time is) )(?=#)/, `${limit} `)
    : english;
}

type Named = Pick<Trade, 'goods' | 'englishNames'> & Partial<Pick<Trade, 'translations'>>;

/** Writes the numbers of a text as usual: "USD 2.50", "1 week", "3,000 pieces", "the 2nd". */
export const polishNumbers = (text: string): string =>
  text
    .replaceAll(/USD \d+\.\d(?!\d)/g, '$&0')
    .replaceAll(/\b1 (\p{Ll}+)s\b/gu, '1 $1')
    .replaceAll(/(?<=\d) (?=%)/g, '')
    .replaceAll(/(?<=x)s\b/g, 'es')
    .replaceAll(
      /\b(?<![.–-])(\d)(\d{3})(?= (?:m²|kg|\p{Ll}{3,}s)(?!\p{L})|(?<=(?:USD|EUR|CNY) \d{4})(?!\d))/gu,
      '$1,$2',
    )
    .replaceAll(/(?<!1)([123])th\b/g, (_, digit: string) => digit + ['st', 'nd', 'rd'][Number(digit) - 1]!)
    .replaceAll(/\ba (?=[aei]|o(?!ne)|8|11\b|18\b)/g, 'an ');

const OFFERED = changesOf('offered');
const NO_CLAIM = patternOf('no claim');

/** A clause with a known wording, or with a similar one, as an English sentence. */
function translateClaim(
  clause: string,
  { goods, englishNames }: Named,
  find: (text: string) => string | undefined,
) {
  const plain = goods
    .reduce((text, { name }) => text.replaceAll(shortNameIn(text, name), '○'), clause)
    .replaceAll(/百分之([\d.]+|[一二三四五六七八九十]+)/g, '$1%')
    .replaceAll(/千分之([\d一二三四五六七八九])/g, (_, parts: string) => `0.${toNumber(parts)}%`)
    .replaceAll(/(\d+)丝(?![绸印网])/g, '$10微米')
    .replaceAll(/(\d+)亩/g, (_, mu: string) => `${Math.round(Number(mu) / 15)}公顷`);
  const [found] = NUMBERS.flatMap((pattern) => {
    const numbers = plain.match(pattern) ?? [];
    const english = find(plain.replaceAll(pattern, '#'));
    // Another number would be lost, or stand in the wrong place.
    return english && countNumbers(english) === numbers.length ? { english, numbers } : [];
  });
  if (!found || (NO_CLAIM.test(clause) && !found.english.endsWith('?'))) return undefined;
  const { english, numbers } = found;
  const name = nameOfOwn({ goods, englishNames });
  let count = 0;
  // "可以激光刻字" is an offer, "激光刻字" describes the goods.
  const isOffer = /可(?![靠爱])|(?<![智节功性])能/.test(clause);
  const offered = (isOffer ? OFFERED : []).reduce((text, [words, to]) => text.replace(words, to), english);
  const sentence = addLimit(isPlural(name) ? offered : inSingular(offered), clause)
    .replaceAll(/#(\d?)/g, (_, at: string) => numberInEnglish(numbers[at ? Number(at) - 1 : count++] ?? ''))
    .replaceAll('{goods}', name)
    .replace(/^\p{Ll}/u, (first) => first.toUpperCase());
  return polishNumbers(sentence)
    .replace(/down to -(\d+)–/, 'from -$1 to ')
    .replaceAll(
      /\b[A-Z]{4}\b/g,
      (latin) => new RegExp(`\\b${latin[0]}${latin.slice(1).toLowerCase()}\\b`).exec(clause)?.[0] ?? latin,
    );
}
/** "500 件" alone says nothing. */
const findExactly = (text: string) => (/^#?.?$/u.test(keyOf(text)) ? undefined : SENTENCES.get(keyOf(text)));

function findRoughly(clause: string) {
  const text = LIMITS.reduce((rest, [words]) => rest.replace(words, ''), clause);
  const key = roughKeyOf(text);
  return findExactly(text) ?? (/^#?.?$/u.test(key) ? undefined : SIMILAR.get(key));
}

/** "{kind}没有" tells more than "{part}没有了": most words have an English name. */
const precision = (wording: string) =>
  wording.replaceAll(/\([^)]*\/\)/g, '').replaceAll(/\{\w+\}|\(.*?\)/g, '#').length -
  (wording.includes('{part') ? 20 : 0);
/** Wordings with other names, the most specific first. */
const PATTERNS = WORDINGS.filter(hasNames)
  .toSorted((one, other) => precision(other.wording) - precision(one.wording))
  .map(({ wording, english }) => ({
    // Most clauses lack one of the other words.
    words: [...new Set(wording.toLowerCase().replaceAll(/\{\w+\}|\(.*?\)|#/g, ''))],
    signs: signsOf(wording),
    // "{when}" may stand anywhere if the wording does not say where, "{when?}" may also be missing.
    adverbs: (english.match(/\{(?!goods)\w+\??\}/g) ?? []).filter((name) => !wording.includes(name)),
    english: english.replaceAll('?}', '}'),
  }));
/** A trade's statements are read for every mail. */
const foundWithNames = new Map<string, string | undefined>();
function findWithNames(text: string): string | undefined {
  if (!foundWithNames.has(text)) foundWithNames.set(text, matchPatterns(text));
  return foundWithNames.get(text);
}
function matchPatterns(text: string): string | undefined {
  const plain = simplify(text).replaceAll(/\s/g, '');
  const find = namesIn(plain.replace(new RegExp(`^(?:${REQUEST.source})+`, 'u'), ''));
  for (const { words, signs, adverbs, english } of PATTERNS) {
    const names = words.every((word) => plain.includes(word)) && find(signs, adverbs);
    if (!names) continue;
    const [subject, name = ''] = /^(?:The )?\{(part|the|doc|noun)\}/.exec(english) ?? [];
    const isOne = subject && !isPlural(names[name]!.replace(/ (?:of|on|for) .*/, ''));
    const sentence = nameNumbers(isOne ? inSingular(english, subject) : english);
    return fill(sentence, { goods: '{goods}', ...names }).replaceAll(/ +(?=[ .,;?])/g, '');
  }
  return undefined;
}

/** What the user says about his goods or terms as an English sentence: his own, else a known claim. */
export const claimInEnglish = (clause: string, trade: Named): string | undefined =>
  claimAsWhole(clause, trade) ?? claimAfterLead(clause, trade) ?? claimInParts(clause, trade);

const INSIDE = patternOf('inside');
const PART = patternOf('unlikely part');
/** How sentences begin whose subject the clause before may have named. */
export const DEPENDENT = '(?:This|It|They|The goods) ';
/** "手柄防滑" is a claim about a part, "可以机洗不褪色" are two claims. */
function claimInParts(clause: string, trade: Named): string | undefined {
  const [goods, name] = [trade.goods[0], nameOfOwn(trade)];
  const subject = `Our ${name} `;
  for (let at = clause.length - 2; at > 1; at -= 1) {
    const [start, end] = [clause.slice(0, at), clause.slice(at)];
    if (INSIDE.test(`${start}|${end}`) || partNamed(end)) continue;
    const english = end.includes(start.slice(-2)) ? undefined : partNamed(start);
    const ofPart =
      english &&
      translateClaim(end, { goods: [{ ...goods, name: '○', english }], englishNames: [] }, findExactly);
    if (ofPart?.startsWith(`Our ${english} `) && !/ (?:suitable|used|works?|life) /.test(ofPart))
      return ofPart.replace('Our', 'The');
    if (PART.test(`${start}|${end}`)) continue;
    const second = claimAsWhole(end.replace(/^(?:而且|但是?|不过|所以)/, ''), trade);
    const first = second && claimAsWhole(start, trade);
    if (first !== second && first?.startsWith(subject) && second!.startsWith(subject))
      return `${first.slice(0, -1)} and ${second!.slice(subject.length)}`.replace(REPEATED, ' $1$2');
    // In "配件在欧洲一周内能到", the parts arrive, not the goods.
    if (
      first &&
      start.length > 4 &&
      end.length > 2 &&
      !`${first} ${second}`.match(`Yes, |${name}|. The goods `)
    )
      return `${first} ${second}`;
  }
  return undefined;
}
const REPEATED = patternOf('repeated');
/** What the user has typed in English for a clause. */
export function typedFor(clause: string, trade: Named): string | undefined {
  const typed = trade.translations?.[clause] ?? trade.translations?.[contentOf(clause)];
  return typed && sentenceOf(typed, trade);
}
const AROUND_CLAIM = patternOf('around claim');
function claimAsWhole(clause: string, trade: Named): string | undefined {
  const rest = clause.replace(AROUND_CLAIM, '');
  return (
    typedFor(clause, trade) ??
    translateClaim(clause, trade, findExactly) ??
    translateClaim(clause, trade, findWithNames) ??
    translateClaim(clause, trade, findRoughly) ??
    (rest === clause ? undefined : claimAsWhole(rest, trade))
  );
}

/** The items of a list. The later ones may lack its verb: "提供广告支持和技术培训". */
export function itemsOf(clause: string, trade: Named): string[] {
  const [verb = ''] =
    /^(?:[^有]{2,6}有|(?:可以|能够?|免费|[也都还])*(?:提供|支持|[有带配做送包含]))/.exec(clause) ?? [];
  return clause
    .split(/[、和与跟及]+/)
    .map((item, at) => (at && claimInEnglish(verb + item, trade) ? verb + item : item));
}

/** Inside a sentence: "we can print" for "Yes, we can print", but "I will print" stays. */
export const insideSentence = (sentence: string): string =>
  sentence
    .replace(/^(?:Yes|Unfortunately), /, '')
    .replace(/^\p{Lu}(?=\p{Ll})/u, (first) => first.toLowerCase());
/** "第一单要全款" is "For the first order, …": the words before a claim tell when it holds. */
function claimAfterLead(clause: string, trade: Named): string | undefined {
  // "60天账期第一单不行"
  const text = clause.replace(/^(.{2,}?)(第一[单次]|首单|旺季|淡季)/, '$2$1');
  const { lead, rest = '' } = namesIn(text.toLowerCase())(['{lead}', '{rest}'], []) ?? {};
  const english = rest && claimAsWhole(text.slice(-rest.length), trade);
  return english ? `${lead}, ${insideSentence(english)}` : undefined;
}

export interface Claim {
  clause: string;
  /** Undefined if there is no English for the clause. */
  english: string | undefined;
}
/** What clauses say; two belong together if they are known together: "定金 30%，余款发货前付". */
export function readClaims([clause, ...rest]: readonly string[], trade: Trade): Claim[] {
  if (clause === undefined) return [];
  // "可以，500 件" is two answers.
  const addsWords = rest[0] !== undefined && keyOf(clause + rest[0]) !== keyOf(rest[0]);
  const both =
    addsWords &&
    (translateClaim(clause + rest[0], trade, findExactly) ??
      translateClaim(`${clause}，${rest[0]}`, trade, findWithNames));
  if (both) return [{ clause: `${clause}，${rest[0]}`, english: both }, ...readClaims(rest.slice(1), trade)];
  const whole = { clause, english: claimInEnglish(clause, trade) };
  // "有CE和IP44"
  const items = whole.english ? [] : itemsOf(clause, trade);
  const claims = items.map((item) => ({ clause: item, english: claimInEnglish(item, trade) }));
  const isList = claims.length > 1 && claims.every(({ english }) => english);
  return [...(isList ? claims : [whole]), ...readClaims(rest, trade)];
}
