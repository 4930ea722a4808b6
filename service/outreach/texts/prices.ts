import { patternOf, patternsOf } from '../../edit-requests/patterns';
import { toNumber } from '../../edit-requests/read-request';
import { isPlural } from '../../trade/agreement';
import { UNIT_OF_PRICE } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { englishName, goodsByName, itemsOf, listInEnglish } from '../../trade/goods';
import { namesIn } from '../../trade/other-names';
import { cityIn, deliveryTermIn } from '../../trade/places';
import { amountInEnglish } from '../../trade/sentences';
import { translateGoods } from '../../trade/words';

const IN_DOLLARS = patternOf('in dollars');
const BARE = patternsOf('bare price');
const NO_PRICE = patternOf('no price');
const LOWEST = /最低(?:价|可以|能)?|底价|最多(?:能|可以)?[降让给]?到?|[降让]到/;
const DEPENDS = patternOf('depends');
const PLAIN = patternOf('plain');

export const dollars = (price: string): string =>
  price.replaceAll(/[\d.]+/g, (one) =>
    Number(one).toLocaleString('en-US', {
      minimumFractionDigits: price.includes('.') ? 2 : 0,
      maximumFractionDigits: 4,
    }),
  );

/** The goods that a price is for; '' for all of the user's, undefined if some of the words have no English. */
export function goodsFor(words: string, { goods, englishNames }: Trade, isKind = false): string | undefined {
  const own = goods.flatMap(({ name }) => itemsOf(name));
  if (!words || (own.length === 1 && own[0]!.endsWith(words))) return '';
  const item = own.find((one) => one.endsWith(words));
  if (item) return englishName(goodsByName(item), englishNames);
  const size = (/^\d/.test(words) && namesIn(words.toLowerCase())(['{kind}'], [])?.['kind']) || words;
  if (!/\p{sc=Han}/u.test(size)) return `${size} ${englishName(goods[0], englishNames)}`;
  const parts = words.split(/[和跟、]/).map((part) => {
    const kinds = own.flatMap((one) => [part + one, `${part}色${one}`]);
    return (isKind ? [...kinds, part] : [part, ...kinds]).map(translateGoods).find(Boolean);
  });
  // "grey and black countertops"
  const name = ` ${englishName(goods[0], englishNames)}`;
  return parts.every(Boolean)
    ? listInEnglish(parts.map((part, at) => (at < parts.length - 1 ? part!.replace(name, '') : part!)))
    : undefined;
}

export interface Price {
  /** "Our price for bentonite is USD 210 per tonne"; undefined if some of the clause has no English. */
  english: string | undefined;
  unit: string;
  term: string;
}
/** "per pair" for goods whose minimum order is in pairs. */
function usualUnit({ goods, englishNames, facts }: Trade): string {
  if (/[双对副]$/.test(facts.moq ?? '')) return 'per pair';
  return isPlural(englishName(goods[0], englishNames)) ? 'each' : '';
}
/** Reads a clause that tells a price, which may continue that of the clause before. */
export function readPrice(clause: string, trade: Trade, before?: Price): Price | undefined {
  // "CIF 雅加达" adds nothing.
  if (NO_PRICE.test(clause.replace(cityIn(clause), ''))) return undefined;
  const term = deliveryTermIn(clause) ?? /EXW|FOB|CFR|CIF|DAP|DDP/.exec(clause)?.[0] ?? '';
  const [abbreviation, place] = [term.slice(0, 3), term.slice(4)];
  const withoutTerm = [abbreviation, place, term && cityIn(clause)]
    .reduce((text, word) => text.replace(word, ''), clause)
    .replace(/^\s+|[，,\s]+$/g, '');
  const bare = BARE.slice(0, before || LOWEST.test(clause) || clause.startsWith('单价') ? 5 : 4);
  const found = [IN_DOLLARS, ...bare].map((words) => words.exec(withoutTerm)).find(Boolean);
  if (!found) return undefined;
  const figures = (found[1] ?? found[2]!).replace(/\s*[-~到至]\s*/, '–');
  const others = withoutTerm.replace(found[0], ' ');
  const unitWord = new RegExp(`[/一每]\\s*(${UNIT_OF_PRICE})(?!半)`);
  // "一个小柜 6.8 美金一平"
  const [unitWords = '', unitName] = unitWord.exec(others.slice(found.index)) ?? unitWord.exec(others) ?? [];
  const unit = unitName
    ? `per ${amountInEnglish(`1${unitName}`)!.replace(/^1 /, '')}`.replace('per pc', 'each')
    : (before?.unit ?? usualUnit(trade));
  // "2000个1.85美金", but not "1.8吨的7200"
  const [amountWords = ''] =
    new RegExp(`(?<![\\d.])\\d[\\d,]*\\s*[千万]?(?:${UNIT_OF_PRICE})(?:以上)?(?!的(?!话))`).exec(others) ??
    [];
  const amount =
    amountWords &&
    ` for orders of ${amountWords.endsWith('以上') ? 'at least ' : ''}${amountInEnglish(amountWords.replace('以上', ''))}`;
  const [dependsWords = '', one, other = one] = DEPENDS.exec(others) ?? [];
  const words = others
    .replace(unitWords, '')
    .replace(amountWords, '')
    .replace(dependsWords, '')
    .replace(LOWEST, '')
    .replaceAll(PLAIN, '');
  // "碳纤维的 9.8" are poles of carbon fibre.
  const goods = goodsFor(words, trade, /的\s*$/.test(withoutTerm.slice(0, found.index)));
  const depends = dependsWords && `, depending on the ${/量/.test(other!) ? 'quantity' : 'model'}`;
  const name = LOWEST.test(clause) ? 'best price' : 'price';
  // "一个小柜 6.8 美金"
  const lead = goods === undefined && namesIn(words)(['{lead}'], [])?.['lead'];
  return {
    english:
      goods === undefined && !lead
        ? undefined
        : `${lead ? `${lead}, our` : 'Our'} ${name}${goods ? ` for ${goods}` : ''} is USD ${`${dollars(figures)} ${unit}`.trim()}${amount}${depends}`,
    unit,
    term,
  };
}

/** "for orders of at least 5,000 m" for "要5000米以上"; undefined for any other clause. */
export function minimumIn(clause: string): string | undefined {
  const figures = clause.replace(/[一两二三四五六七八九十]+(?=个?\p{sc=Han}+$)/u, (one) =>
    String(toNumber(one)),
  );
  const [, amount, unit = ''] =
    /^(?:但|首单|第一单|不过|前提|[得要需买拿]|必须|是|满|订|下单|数量|量)*(\d[\d,.]*\s*[千万]?)\s*个?(\p{sc=Han}+?)(?:以上|才行|才可以|(?<=^(?:但|不过|[要得订买拿]|必须)+\d[^以]*)$)/u.exec(
      figures,
    ) ?? [];
  const english = amount && amountInEnglish(amount + (unit || '个'));
  return english && `for ${/首|第一/.test(clause) ? 'a first order' : 'orders'} of at least ${english}`;
}

/** The sentences of prices. A delivery term that all have stands behind the last. */
export function writePrices(prices: readonly Price[], commonTerm = ''): string[] {
  const terms = prices.map(({ term }) => term || commonTerm);
  const isCommon = prices.length > 1 && terms.every((term) => term === terms[0]);
  return prices.map(({ english }, at) => {
    if (!isCommon) return [english, terms[at]].filter(Boolean).join(', ') + '.';
    return `${english}.${at === prices.length - 1 && terms[0] ? ` All prices are ${terms[0]}.` : ''}`;
  });
}
