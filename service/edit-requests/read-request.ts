import { rowsOf } from '../outreach/texts/sentence';
import { asideIn } from './asides';
import meanings from './meanings.txt?raw';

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

/** Words at the end of a clause that say nothing: "写上啊", but not "酒吧" and "干嘛". */
const PARTICLES = /(?<=[\p{sc=Han}a-z\d])(?<![酒网贴干])[啊呀呗哈噢哦嘛啦哟喽吧]+(?=[，,。；;！!\s]|$)/giu;

/** What a wish wants to be said: "二月去展会" for "再加上二月去展会", "能机洗" for "把能机洗写进去". */
export const contentOf = (clause: string): string =>
  clause
    .replace(BEFORE_CONTENT, '')
    .replace(
      /(?<=..)(?:也|都|要)?(?:[写加放补](?:上|进|明|清楚)去?|(?:这[点个])?(?:[写加提说讲]|强调|突出)一?[下句嘴])$/,
      '',
    )
    .replace(/^把(?=..)/, '');
const BEFORE_CONTENT =
  /^.*?(?:提到|(?<=^|[，,、\s])提(?![供前高升取示醒神手拉篮包桶纯])(?:一?下)?|提一?下|介绍(?:一?下)?|(?<=^|[，,、\s])说(?!明)(?:一?下)?|说(?:一?下|明(?!书)|说|清楚|(?=我们))|(?<=[先就也再])[说讲]|在?(?:最后|[结末]尾|开头)(?=[问约祝])|讲(?:一?下|讲|清楚)|(?:强调|突出)(?:一?下)?|重点(?:是|[说讲写提](?:一?下)?)?|主要是?|写上|写明|[加带]上|加一?[句点个条](?:问题|话)?[：:]?说?|告诉(?:一?下)?(?:他们?|对方|客户)?|提醒(?:一?下)?(?:他们?|她|对方|客户)|回复(?:他们?|对方|客户)?[：:，,]|[：:](?:[说讲提]一?下?(?!明))?)(?:[一两三几]点[：:])?(?!一?下$)(?=.*..)/s;

/** Parts of a request that ask for nothing by themselves. */
const COURTESY =
  /^(?:请|麻烦|署名|别的|帮我|谢谢|好的?|你?把?这封(?:邮件|信)?|改|修改|改写|重写|调整|优化|一下|下|邮件|开发信|刚才|那封|的|语气|称呼|记一下|记住|有点|太[长硬]了?|写得|[也都]|一起|还有|[写加][进上]去?|再?加[一几两]?(?:[句点条]|个问题)|其[他余]|再|[说讲]|不[变动改]|照旧|可以吗|等.*再说|感觉|觉得|完全|不一样的?|换个?(?:名字|人)发?|加点|内容|一次|写好|给我|拆开|分开|太?(?:普通|一般|土|俗|干|细|平淡)了?)+$/;

/** Wishes in several clauses, and what says the same in one: an example, its pattern and the new words. */
const MEANINGS = rowsOf(meanings).map(
  ([, words = '', meaning = '']) => [new RegExp(words, 'gu'), meaning] as const,
);

/** Quoted text, or English up to the next Chinese words or punctuation. */
const ENGLISH =
  /[「“『"][^」”』"]*[」”』"]|(?<![\p{sc=Latin}\d][ '-]?)[A-Za-z][^\p{sc=Han}“”"「」『』，。；！？：\n]*/gu;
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

const CLAUSE = new RegExp(
  `(?:${[
    String.raw`[「“『"][^」”』"]*[」”』"]|\d[,.]\d|, ?(?:Ltd|Inc|LLC|(?:[A-Z]\w+ )?(?:Manager|Director))\b`,
    // The rest of a wish: "30%定金，70%发货前付", "不要用 Hi，用 Dear".
    String.raw`(?<=(?:定金|订金|预付|%)[^，,]{0,8})[，,]\s*(?=[^，,]{0,6}(?:余款|尾款|付清)|\d+\s*%)|[，,]\s*(?=[就只][写用]|就留|用\s*[“A-Z])`,
    // "0.35 美金一支，FOB 宁波"
    String.raw`(?<=\d\s*(?:美[元金]|刀|USD)[^，,]{0,6})[，,]\s*(?=FOB|CIF|CFR|EXW)`,
    '[^，,。；;！!\\n]',
  ].join('|')})+`,
  'gu',
);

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
