import { goodsAtEnd, NAMES_OF_GOODS } from '../../trade/words';
import { ENTRIES } from '../knowledge/entries';
import { withoutDetails } from '../knowledge/similarity';
import { learnTokens, tokenOf, WORD } from '../knowledge/token-model';
import { wordingOf } from './wordings';

export const OWN_CLAUSE = wordingOf('own clause');
const NAME = wordingOf('name beside');
/** Before goods that the user excludes. */
const DENIED = /(?<![是做卖])不(?:是|做|卖|生产)[做卖]?$/;
/** Joins two goods, or their use to the goods: "刹车片、雨刷", "裁缝用的人台", "不锈钢的盆". */
const JOINT = /^(?:[、和与及跟的]|上?用的?)$/;
const MAX_TOKENS = 12;
/** Added to the rating of each name, so that goods are also found where the examples have the same words. */
const BONUS = 3.5;

/** Rate the tokens of requests, with ○ for goods, and those of names. A character that neither contains rather belongs to a name. */
let ratings: Record<'inRequests' | 'inNames', ReturnType<typeof learnTokens>> | undefined;
const getRatings = () =>
  (ratings ??= {
    inRequests: learnTokens(
      ENTRIES.flatMap(({ area, questions }) =>
        questions.filter((question) => area === 'work' || question.includes('○')).map(withoutDetails),
      ),
      1 / 60_000,
    ),
    inNames: learnTokens(NAMES_OF_GOODS, 1 / 3000),
  });

/** The best division of the beginning of a text into goods and other tokens, described by its last part. */
interface Division {
  rating: number;
  /** The token with which the last part begins. */
  from: number;
  /** If the last part names goods: how usual these are after the words before them. */
  fit?: number;
}

/** Finds all goods, by dividing a text so that it resembles the examples most. */
function findAll(text: string) {
  const { inRequests, inNames } = getRatings();
  const words = [...text.matchAll(WORD)];
  const tokens = words.map(([word]) => tokenOf(word));
  const startOf = (at: number) => words[at]?.index ?? text.length;
  const name = /\p{sc=Han}/u.test(text) ? NAME : /^\p{L}.*\p{L}$/u;
  const divisions: Division[] = [{ rating: 0, from: -1 }];
  const consider = (to: number, division: Division) => {
    if (division.rating > (divisions[to]?.rating ?? -Infinity)) divisions[to] = division;
  };
  const lastOf = (at: number) => (divisions[at]?.fit === undefined ? tokens[at - 1] : '○');
  /** The ratings of the text without any goods. */
  const plain = [0];
  for (const [at, token] of tokens.entries()) {
    const { rating, from } = divisions[at]!;
    const [second, first] = [lastOf(from), lastOf(at)];
    consider(at + 1, { rating: rating + inRequests(token, second, first), from: at });
    plain.push(plain[at]! + inRequests(token, tokens[at - 2], tokens[at - 1]));
    // Two names without anything between them are one.
    if (first === '○') continue;
    const fit = inRequests('○', second, first);
    let sum = rating + fit + BONUS;
    for (let to = at + 1; to <= Math.min(tokens.length, at + MAX_TOKENS); to += 1) {
      const [last = '', other, another] = tokens.slice(at, to).toReversed();
      sum += inNames(last, another, other);
      if (name.test(text.slice(startOf(at), startOf(to))))
        consider(to, { rating: sum + inNames('', other, last), from: at, fit });
    }
  }
  const found: { start: number; end: number; fit: number }[] = [];
  for (let to = tokens.length; to > 0; to = divisions[to]!.from) {
    const { from, fit } = divisions[to]!;
    if (fit === undefined) continue;
    const [start, end] = [startOf(from), startOf(to)];
    // The words after a name count too.
    const next = Math.min(to + 2, tokens.length);
    const gain = divisions[next]!.rating - divisions[from]!.rating - (plain[next]! - plain[from]!);
    const isUnlikely = gain + 2 * fit < 0 && !goodsAtEnd(text.slice(start, end));
    if (isUnlikely || DENIED.test(text.slice(0, start))) continue;
    const after = found.at(-1);
    const isJoined = after && JOINT.test(text.slice(end, after.start));
    if (isJoined) found.pop();
    // "电子厂采购防静电手环"
    const isBuyer = /^(?:[厂店]|公司)/.test(text.slice(end));
    found.push({ start, end: isJoined ? after.end : end, fit: isBuyer ? fit - 3 : fit });
  }
  return found.toSorted((one, other) => other.fit - one.fit);
}

/** The goods that a text names, first those that the user's company makes; '' if there are none. */
export function findNamedGoods(text: string): string {
  const found = findAll(text);
  const { index = 0, 0: own = '' } = OWN_CLAUSE.exec(text) ?? {};
  const best = found.find(({ start, end }) => start > index && end <= index + own.length) ?? found[0];
  // "卖POS机"
  return text.slice(best?.start ?? text.length, best?.end).replace(/^(?:做|卖|供|生产(?!线))(?=..)/, '');
}
