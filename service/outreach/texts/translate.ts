import type { World } from '../../core';
import { companiesOf } from '../../prospects/seed';
import { englishName, goodsOf } from '../../trade/goods';
import { cityIn } from '../../trade/places';
import { CLAIM_SENTENCES } from '../../trade/claims';
import { cityOf } from '../../trade/sentences';
import { FIRM } from '../../trade/names-in-english';
import { tradeOf } from '../../trade/trade';
import { QUESTION_NAMES } from './buyer-questions';
import { FACTS } from './facts';
import { REPLY_SENTENCES } from './replies';
import { fill, patternOf, readSentence } from './sentence';
import { WORDINGS } from './wordings';

/** Added to sentences that stay in English, because they come from no template. */
const UNTRANSLATED = '（未翻译）';

/** Chinese words for values in sentences, by the English ones in lower case. */
type Names = ReadonlyMap<string, string>;

const COMMON =
  'quantity = 数量|delivery port = 目的港|samples = 样品|question = 问题|questions = 问题|other question = 其他问题|other questions = 其他问题|products = 产品|china = 中国|there = 你|your company = 贵公司|against a copy of the bill of lading = 见提单副本付清|before shipment = 发货前付清|pcs = 件|sets = 套|cartons = 箱|rolls = 卷|kg = 公斤|one 20-foot container = 一个 20 尺柜|one 40-foot container = 一个 40 尺柜|m² = 平方米|m = 米|sqm = 平方米|tonnes = 吨|tonne = 吨|pairs = 双|units = 台|pieces = 件|days = 天|working days = 个工作日|weeks = 周|each = 每件|per carton = 每箱|per set = 每套|per unit = 每台|per kg = 每公斤|per tonne = 每吨|per pair = 每双|per bag = 每袋|per m = 每米|per w = 每瓦|per 1,000 pcs = 每千件|per sqm = 每平方米|months = 个月'
    .split('|')
    .map(readSentence);

/** The goods and places that the user's mails speak of. */
export function namesFor(world: World, user_id: string): Names {
  const trade = tradeOf(world, user_id);
  const kinds = new Map(
    companiesOf(world, user_id).map((company) => [`${company.industry}\n${company.key_words[0]}`, company]),
  );
  const goods = [...trade.goods, ...[...kinds.values()].flatMap((company) => goodsOf(company) ?? [])];
  return new Map([
    ...goods
      .toReversed()
      .map((one): [string, string] => [englishName(one, trade.englishNames).toLowerCase(), one.name]),
    [cityOf(trade).toLowerCase(), cityIn(trade.facts.city ?? '')],
    ...COMMON,
    ...QUESTION_NAMES,
  ]);
}

function translateValue(value: string, names: Names): string {
  const lowerCase = value.toLowerCase();
  // "camping lanterns" also stands for "rechargeable camping lanterns".
  const known = names.get(lowerCase) ?? [...names].find(([name]) => name.endsWith(` ${lowerCase}`))?.[1];
  if (known) return known;
  const [, number, unit = ''] = /^([\d,.–]+) ([\w ]+|m²)$/.exec(value) ?? [];
  if (number) return `${number} ${names.get(unit) ?? unit}`;
  const parts = value.split(/, | and /).map((part) => part.replace(/^(?:whether|the) /, ''));
  return parts.map((part) => names.get(part.toLowerCase()) ?? part).join('、');
}

const SLOTS: Record<string, string> = {
  name: String.raw`[^,.?!:]{1,40}`,
  company: '.{1,80}?',
  price: String.raw`[\d,.–]*\d`,
  unit: String.raw`each|per \w+`,
  term: '(?:, [A-Z]{3} [^.]+)?',
  days: String.raw`\d[\d,–]* (?:working )?\w+`,
  amount: String.raw`[\d,.]+ \S+|one \d+-foot container`,
  ...Object.fromEntries(
    ['time', 'year', 'number', 'percent', 'count'].map((name) => [name, String.raw`\d[\d,–-]*`]),
  ),
};
const lengthOf = (english: string) => english.replaceAll(/\{\w+\}/g, '').length;
/** The longest sentences first, since a value in a shorter one could match their words. */
const SENTENCES = [...REPLY_SENTENCES, ...FACTS.map(({ sentence }) => sentence), ...WORDINGS]
  .toSorted(([a], [b]) => lengthOf(b) - lengthOf(a))
  .concat(CLAIM_SENTENCES)
  .map(([english, chinese]) => {
    const pattern = patternOf(english, (name) => SLOTS[name.replace(/\d$/, '')] ?? '[^.?!]{1,80}?');
    return {
      pattern: new RegExp(`^${pattern}${english.endsWith('}') ? '$' : String.raw`(?=\s|$)`}`),
      chinese,
    };
  });

const isName = (text: string) =>
  text.length < 60 &&
  (FIRM.test(text) || !/[.?!:]$/.test(text)) &&
  text.split(/\s+/).every((word) => /^[^a-z]/.test(word));

/** Translates the first sentence of a text. Returns also its length in the text. */
function translateFirst(text: string, names: Names): { length: number; chinese: string } {
  // "They" are the goods of the sentence before.
  const full = text.replace(/^(?:They|It(?! was| has been)) /, 'Our products ');
  for (const { pattern, chinese } of SENTENCES) {
    const match = pattern.exec(full) ?? pattern.exec(full.replace(/ (?:them|it)\b/, ' our products'));
    if (!match) continue;
    const values = Object.entries(match.groups ?? {}).map(([name, value]) => [
      name,
      translateValue(value, names),
    ]);
    return {
      length: match[0].length - match.input.length + text.length,
      chinese: fill(chinese, Object.fromEntries(values)),
    };
  }
  const sentence = /^.+?[.?!]["”’)]*(?=\s+["“(]?[A-Z]|$)|^.+/.exec(text)?.[0] ?? text;
  const needsNone =
    /\p{sc=Han}/u.test(sentence) || !/[A-Za-z]/.test(sentence) || !sentence.includes(' ') || isName(sentence);
  return { length: sentence.length, chinese: needsNone ? sentence : sentence + UNTRANSLATED };
}

function translateLine(line: string, names: Names): string {
  const [start = '', prefix = ''] =
    /^\s*((?:(?:Re|Fwd?):\s*)+|[-•*>]\s+|\*\*Subject:\*\*\s+|\d+\.\s+)?/i.exec(line) ?? [];
  let translated = /^re:/i.test(prefix) ? '回复：' : start;
  let rest = line.slice(start.length).trim();
  while (rest) {
    const { length, chinese } = translateFirst(rest, names);
    translated += chinese;
    rest = rest.slice(length).trim();
  }
  // English values have blanks around them, translated ones need none.
  return translated.replaceAll(/(?<=\p{sc=Han}) (?=\p{sc=Han})/gu, '');
}

/** Translates a mail into Chinese, sentence by sentence. Sentences that the service has not written stay in English. */
export const translateMail = (text: string, names: Names): string =>
  text
    .split('\n')
    .map((line) => translateLine(line, names))
    .join('\n');
