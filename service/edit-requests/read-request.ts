import { changesOf, patternOf } from './patterns';
import { asideIn } from './asides';

/** Reads what a user asks to be changed in a text, such as a planned mail or a page of the knowledge base. */

const NUMERALS = '一二三四五六七八九十';
const NUMBER = `(\\d+|[两${NUMERALS}]+)`;
const digit = (sign = ''): number => (sign ? NUMERALS.indexOf(sign.replace('两', '二')) + 1 : 0);
export const toNumber = (text: string): number => {
  const [, tens, ten, ones] = /^([^十]?)(十?)(.?)$/.exec(text) ?? [];
  return Number(text) || (ten ? (digit(tens) || 1) * 10 : digit(tens)) + digit(ones);
};

/** The number before a unit: 3 for "三句话". */
export function countOf(text: string, units: string): number | undefined {
  const [, number] = new RegExp(`(?<!第)${NUMBER}\\s*(?:${units})`).exec(text) ?? [];
  return number ? toNumber(number) : undefined;
}
/** The position before a unit, for `Array.at`: 1 for "第二段", -1 for "最后一段". */
export function positionOf(text: string, units: string): number | undefined {
  const [, number] = new RegExp(`第\\s*${NUMBER}\\s*(?:${units})`).exec(text) ?? [];
  if (number) return new RegExp(`倒数第\\s*${NUMBER}`).test(text) ? -toNumber(number) : toNumber(number) - 1;
  return new RegExp(`最后(?:[的一1那这])*\\s*(?:${units})`).test(text) ? -1 : undefined;
}

const QUOTED = /[「“『"]([^」”』"]+)[」”』"]/;
export const quotedIn = (text: string): string | undefined => QUOTED.exec(text)?.[1];

const PARTICLES = patternOf('particles');

/** What a wish wants to be said: "二月去展会" for "再加上二月去展会", "能机洗" for "把能机洗写进去". */
export const contentOf = (clause: string): string =>
  clause
    .replace(BEFORE_CONTENT, '')
    .replace(
      /(?<=..)(?:也|都|要)?(?:[写加放补](?:上|进|明|清楚)去?|(?:这[点个])?(?:[写加提说讲]|强调|突出)一?[下句嘴])$/,
      '',
    )
    .replace(/^把(?=..)/, '');
const BEFORE_CONTENT = patternOf('before content');

const COURTESY = patternOf('courtesy');

const MEANINGS = changesOf('meaning');
const ENGLISH = patternOf('english');
/** Several words with small letters between them: "Yes, we can", "easy to clean", but not "Sales Team" or "Co., Ltd.". */
const isSentence = (text: string): boolean =>
  /^(?:[A-Z].*|[a-z]+) [a-z]+ [a-z]/.test(text) || /[a-z] [a-z]+[.?!]$/.test(text);
/**
 * Puts English sentences in quotes, so that they stay whole. English that goes on in Chinese names a place or is a name:
 * "per model那句删掉", "我们给 Pets at Home 供过货".
 */
export const quoteEnglish = (text: string): string =>
  text.replaceAll(ENGLISH, (words, at: number) => {
    if (!/^[a-z]/i.test(words)) return words;
    const isLast = !/^\p{sc=Han}/u.test(text.slice(at + words.length));
    const [sentence = ''] = (isLast ? /^.*[^\s,;]/ : /^.*[.?!](?=\s|$)/).exec(words) ?? [];
    if (!isSentence(sentence)) return words;
    const isObject = /^\s*(?:[改换替删去和那这的]|$)/.test(text.slice(at + sentence.length));
    return `“${sentence}”${isObject ? '' : '，'}${words.slice(sentence.length)}`;
  });

const CLAUSE = patternOf('clause');

/** "1000" for "一千". */
export const amountsInFigures = (text: string): string =>
  text.replaceAll(
    /([一两二三四五六七八九])([百千万])(?=[个件套台只双条片箱米把支吨包袋瓶盒])/g,
    (_, first: string, power: string) => toNumber(first) + '0'.repeat('百千万'.indexOf(power) + 2),
  );

/** The parts of a text, with English sentences in quotes; without splitting quotes, numbers and names such as "Bright Harbor Co., Ltd.". */
export const partsOf = (text: string): string[] =>
  (
    quoteEnglish(text)
      .replaceAll('？', '？\n')
      // "三成定金"
      .replaceAll(
        /([1-9一二三四五六七八九])成(?=定金|订金|预付|[，,。]|$)/g,
        (_, tenths: string) => `${toNumber(tenths)}0%`,
      )
      .match(CLAUSE) ?? []
  )
    .flatMap((clause) =>
      clause.split(/并且|然后|同时|(?<![要得需])另外(?![收算加付])|(?<!可以|[能想])顺便|(?<=？)(?=.)/),
    )
    .map((clause) =>
      clause
        .trim()
        .replace(/^(?:还有(?!效)|并(?=[问说])|但是?|就是|(?:你?帮我)?记(?:一下|住)[：:])\s*(?=.)/, ''),
    )
    .filter((clause) => /[\p{L}\p{N}]/u.test(clause));

/** The parts of a request to change a text. */
export function clausesOf(text: string): string[] {
  const clauses = partsOf(
    MEANINGS.reduce(
      (words, [wish, meaning]) => words.replaceAll(wish, meaning),
      quoteEnglish(text.replaceAll(PARTICLES, '')),
    ),
  );
  const wishes = clauses.filter((clause) => !COURTESY.test(clause) && asideIn(clause) !== 'remark');
  return wishes.length ? wishes : clauses;
}

/** The English texts that the user has typed, as `clausesOf` quotes them, or the one after a colon. */
export const englishIn = (clause: string): string | undefined =>
  [
    Array.from(clause.matchAll(new RegExp(QUOTED, 'g')), ([, words]) => words).join(' '),
    /[：:]\s*(.+)$/s.exec(clause)?.[1],
  ].find((words) => words && !/\p{sc=Han}/u.test(words));

/** "把 A 改成 B". */
export function replacementIn(text: string) {
  const [, from = '', to = ''] =
    /^(.*?)(?:改成|改为|换成|换为|替换成|替换为|改到|写成|(?<=[\d年天个%].*)改(?=[\d一二两三四五六七八九十]))[：:\s]*(.+)$/s.exec(
      text,
    ) ?? [];
  if (!to) return undefined;
  const source = from.replace(/^.*?(?:把|将)/s, '').replace(/\s*(?:都|全部?)$/, '');
  return {
    from: (quotedIn(source) ?? source).trim(),
    to: (quotedIn(to) ?? to.replace(/[。！吧]+$/, '')).trim(),
    /** The new words are quoted, and can therefore be no description of them. */
    isLiteral: QUOTED.test(to),
  };
}
/** Whether unquoted words describe the wish instead of being the new text: "更正式的语气". */
export const isDescription = (words: string): boolean =>
  !/^.{0,2}问/.test(words) &&
  /更|一点|一些|语气|风格|表格|形式|英文|中文|[德法西俄日]语|吸引|合适|[的点]$/.test(words);

/** Replaces whole words and numbers; blanks may differ. */
export function replaceWords(text: string, from: string, to: string): { text: string; count: number } {
  const signs = Array.from(from.replaceAll(/\s/g, ''), (sign) =>
    sign.replace(/[.*+?^${}()|[\]\\/]/, String.raw`\$&`),
  );
  if (!signs.length) return { text, count: 0 };
  const [before, after] = [
    /^\d/.test(from) ? String.raw`(?<![\d.,])` : /^[a-z]/i.test(from) ? '(?<![A-Za-z])' : '',
    /\d$/.test(from) ? String.raw`(?![.,]?\d)` : /[a-z]$/i.test(from) ? '(?![A-Za-z])' : '',
  ];
  let count = 0;
  const changed = text.replaceAll(new RegExp(`${before}${signs.join(String.raw`\s*`)}${after}`, 'g'), () => {
    count += 1;
    return to;
  });
  return { text: changed, count };
}

/** The beginning of a text, to name it in an answer. */
export const beginningOf = (text: string): string => {
  const words = text.replaceAll(/\s+/g, ' ').trim();
  return `“${words.length > 40 ? `${words.slice(0, 40)}…` : words}”`;
};
