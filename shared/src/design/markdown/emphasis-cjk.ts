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

/** "大约*30*天" stresses its number; "成本*30*汇率" and "租金*30*天数" multiply. */
const NUMBER = String.raw`\d[\d.,~-]*\*`;
const UNIT = '[天日周月年个家件箱台套只次封人名位元美欧万亿千百小分秒条款种项吨公页倍](?!数)';
/** An asterisk beside a number multiplies, as in "10cm*20cm", "1*灯具, 2*螺丝", "灯具*1, 螺丝*2" and "T8*2"; so do those of "长*宽*高". */
export const PRODUCT = new RegExp(
  String.raw`\*(?!(?<=(?:^|[^a-z\d²³*])\*${NUMBER})${UNIT})(?:${[
    String.raw`(?<=\d\*)(?=[\p{L}\d])`,
    String.raw`(?<=[a-z²³]\*)(?=\d)`,
    String.raw`(?<=\*\d[^*\n]*\p{L}\*)(?=\d)(?!${NUMBER}${UNIT})`,
    String.raw`(?<=[\p{L}\d]\*)(?=\p{L}\*[\p{L}\d])`,
    String.raw`(?<=[\p{L}\d]\*\p{L}\*)(?=[\p{L}\d])`,
  ].join('|')})`,
  'giu',
);
