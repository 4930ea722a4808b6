/**
 * Emphasis rules for Chinese text. CommonMark requires a space or punctuation outside of the asterisks if there is
 * punctuation inside, but Chinese has no spaces: `**“重点”**客户` would not become bold. So Chinese characters count as
 * letters inside of the asterisks and as a boundary outside.
 */

export const CJK =
  '\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}\\p{Script=Hangul}\\u3001-\\u303F\\uFF01-\\uFFEF“”‘’…—·';
const PUNCTUATION = `(?:(?![~${CJK}])[\\p{P}\\p{S}])`;
const LETTER = `(?:[${CJK}]|[^\\s\\p{P}\\p{S}]|~)`;
const NON_CJK_LETTER = `(?:(?![${CJK}])(?:[^\\s\\p{P}\\p{S}]|~))`;
const END = '(?:\\s|$)';

/** The capture group that matches tells the parser what a run of asterisks does: 1, 2 close, 3, 4 open, 5, 6 both. */
const CLOSING = [
  '^[^_*]*?__[^_*]*?\\*[^_*]*?(?=__)',
  '[^*]+(?=[^*])',
  `(?!\\*)${PUNCTUATION}(\\*+)(?=~*${END})`,
  `${LETTER}(\\*+)(?!\\*)(?=~*${END}|(?<![${CJK}]\\*+)~*${PUNCTUATION})`,
  `(?!\\*)(?:\\s|${PUNCTUATION})(\\*+)(?!\\*)(?=~*${NON_CJK_LETTER}|(?<=\\s\\*+)~*${LETTER})`,
  `\\s(\\*+)(?!\\*)(?=~*${PUNCTUATION})`,
  `(?!\\*)${PUNCTUATION}(\\*+)(?!\\*)(?=~*(?:${PUNCTUATION}|[${CJK}]))`,
  `${LETTER}(\\*+)(?!\\*)(?=~*${LETTER}|(?<=[${CJK}]\\*+)~*${PUNCTUATION})`,
].join('|');

export const CHINESE_RULES = {
  punctuation: new RegExp(`^((?![*_])[\\s\\p{P}\\p{S}${CJK}])`, 'u'),
  emStrongLDelim: new RegExp(
    `^(?:\\*+(?:((?!\\*)${PUNCTUATION})|([^\\s*]))?)|^_+(?:((?!_)${PUNCTUATION})|([^\\s_]))?`,
    'u',
  ),
  emStrongRDelimAst: new RegExp(CLOSING, 'gu'),
  // A single tilde is a range ("5~10 天"); only two mean strikethrough.
  delLDelim: /^~~[^\s~]/u,
  delRDelim: /^[^~]+(?=[^~])|[^\s~](~~)(?!~)/gu,
  // The end of a bare URL: without trailing punctuation, and before the first Chinese character.
  _backpedal: new RegExp(
    `^(?:[^?!.,:;*_'"~()&${CJK}]+|\\([^)${CJK}]*\\)|&(?![a-zA-Z0-9]+;$)|[?!.,:;*_'"~)]+(?!$|[${CJK}]))+`,
    'u',
  ),
};

/**
 * Asterisks that mean multiplication: "10cm*20cm", "1*灯具, 2*螺丝", "灯具*1, 螺丝*2", "租金*12*个月", "T8*2", "长*宽*高".
 * "大约*30*天" is emphasis.
 */
const PRODUCT =
  /(?<!约(?:\*[\d.,~-]+)?)(?:(?<=\d)\*(?=[\p{L}\d])|(?<=[a-z²³])\*(?=\d)|(?<=\*\d[^*\n]*\p{L})\*(?=\d)|(?<=[\p{L}\d])\*(?=\p{L}\*[\p{L}\d])|(?<=[\p{L}\d]\*\p{L})\*(?=[\p{L}\d]))/giu;

/** Asterisks that mask a part of a number or address: "138****5678", "li***@163.com", "139****". */
const MASK =
  /(?<=[a-z\d])\*{3,}(?=[\d@])|(?<=\d)\*{3,}(?=[a-z])|(?<=[a-z])\*{4,}(?=[a-z])|(?<=\d)\*{4,}(?![\p{L}*])/giu;

/** Replaces asterisks that are not emphasis with another character of the same length. */
export const hideAsterisks = (text: string, sign = '+'): string =>
  text.includes('*') ? text.replace(MASK, (run) => sign.repeat(run.length)).replace(PRODUCT, sign) : text;

/** Asterisks followed by closing punctuation do not start emphasis: "张**、李**" are masked names. */
export const NO_EMPHASIS_START = /^\*+[、，。；：！？）】》]/;
