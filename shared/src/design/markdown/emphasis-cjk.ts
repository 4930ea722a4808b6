/**
 * Where emphasis may open and close. The usual rule wants a blank or a punctuation mark outside the asterisks when
 * punctuation stands inside them, but Chinese has no blanks: `**“重点”**客户` would keep its asterisks. So Chinese
 * characters count as letters inside the asterisks and as a boundary outside them.
 */
export const CJK =
  '\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}\\p{Script=Hangul}\\u3001-\\u303F\\uFF01-\\uFFEF“”‘’…—·';
const MARK = `(?:(?![~${CJK}])[\\p{P}\\p{S}])`;
const LETTER = `(?:[${CJK}]|[^\\s\\p{P}\\p{S}]|~)`;
const FOREIGN = `(?:(?![${CJK}])(?:[^\\s\\p{P}\\p{S}]|~))`;
const END = '(?:\\s|$)';

/** The parser reads from the number of the matching group what a run can be: 1, 2 close, 3, 4 open, 5, 6 both. */
const CLOSING = [
  '^[^_*]*?__[^_*]*?\\*[^_*]*?(?=__)',
  '[^*]+(?=[^*])',
  `(?!\\*)${MARK}(\\*+)(?=~*${END})`,
  `${LETTER}(\\*+)(?!\\*)(?=~*${END}|(?<![${CJK}]\\*+)~*${MARK})`,
  `(?!\\*)(?:\\s|${MARK})(\\*+)(?!\\*)(?=~*${FOREIGN}|(?<=\\s\\*+)~*${LETTER})`,
  `\\s(\\*+)(?!\\*)(?=~*${MARK})`,
  `(?!\\*)${MARK}(\\*+)(?!\\*)(?=~*(?:${MARK}|[${CJK}]))`,
  `${LETTER}(\\*+)(?!\\*)(?=~*${LETTER}|(?<=[${CJK}]\\*+)~*${MARK})`,
].join('|');

export const CHINESE_RULES = {
  punctuation: new RegExp(`^((?![*_])[\\s\\p{P}\\p{S}${CJK}])`, 'u'),
  emStrongLDelim: new RegExp(
    `^(?:\\*+(?:((?!\\*)${MARK})|([^\\s*]))?)|^_+(?:((?!_)${MARK})|([^\\s_]))?`,
    'u',
  ),
  emStrongRDelimAst: new RegExp(CLOSING, 'gu'),
  // One tilde is a range ("5~10 天"), only two strike out.
  delLDelim: /^~~[^\s~]/u,
  delRDelim: /^[^~]+(?=[^~])|[^\s~](~~)(?!~)/gu,
  // Trims what cannot end a bare address; the first Chinese character ends it too.
  _backpedal: new RegExp(
    `^(?:[^?!.,:;*_'"~()&${CJK}]+|\\([^)${CJK}]*\\)|&(?![a-zA-Z0-9]+;$)|[?!.,:;*_'"~)]+(?!$|[${CJK}]))+`,
    'u',
  ),
};

/**
 * An asterisk beside a number multiplies, as in "10cm*20cm", "1*灯具, 2*螺丝", "灯具*1, 螺丝*2", "租金*12*个月" and "T8*2"; so do
 * those of "长*宽*高". Only "大约*30*天" stresses its number.
 */
const PRODUCT =
  /(?<!约(?:\*[\d.,~-]+)?)(?:(?<=\d)\*(?=[\p{L}\d])|(?<=[a-z²³])\*(?=\d)|(?<=\*\d[^*\n]*\p{L})\*(?=\d)|(?<=[\p{L}\d])\*(?=\p{L}\*[\p{L}\d])|(?<=[\p{L}\d]\*\p{L})\*(?=[\p{L}\d]))/giu;

/** What hides a part of a number or address: "138****5678", "li***@163.com", "139****". */
const MASK =
  /(?<=[a-z\d])\*{3,}(?=[\d@])|(?<=\d)\*{3,}(?=[a-z])|(?<=[a-z])\*{4,}(?=[a-z])|(?<=\d)\*{4,}(?![\p{L}*])/giu;

/** Puts another sign in the place of each asterisk that is text. */
export const hideAsterisks = (text: string, sign = '+'): string =>
  text.includes('*') ? text.replace(MASK, (run) => sign.repeat(run.length)).replace(PRODUCT, sign) : text;

/** No emphasis begins with a mark that ends a clause: "张**、李**" are masked names. */
export const OPENS_NOTHING = /^\*+[、，。；：！？）】》]/;
