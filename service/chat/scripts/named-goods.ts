import { goodsAtEnd } from '../../trade/words';
import type { Examples } from '../knowledge/similarity';

/** Signs and words that no name contains, apart from known goods. */
const NO_NAME = /[#@○这那我你他找做卖买用要想的是有在了和厂店商 ]|什么|怎么|多少|哪|不到|中国/;
/** Joins two goods. */
const JOINT = /^[、和与及跟]$/;
const MAX_SIGNS = 8;
/** How likely known goods are, and how much less a name that is longer than the known part. */
const [KNOWN, LONGER] = [4, 0.7];
/** Names below this likelihood are chance. */
const LEAST = -2;

type Place = [from: number, to: number];

/**
 * Finds the goods that a text names: words that stand where the examples have ○. Known goods come first. The numbers were chosen by
 * trial with 700 sentences.
 */
export function findNamedGoods(text: string, examples: Examples): Place | undefined {
  // A Latin word is one sign.
  const signs = [...text.matchAll(/[\w%'-]+|./gu)].map(({ 0: sign, index }) => ({
    sign,
    from: index,
    to: index + sign.length,
  }));

  /** How often the examples have ○ where these signs have it, of all their occurrences. */
  const shareOf = (withGoods: string) => {
    const others = withGoods.replace('○', '');
    return Math.log((examples.count(withGoods) + 0.3) / (examples.count(others) + 8));
  };
  const fit = (from: number, to: number) => {
    const [before, after] = [` ${text.slice(0, from)}`, `${text.slice(to)} `];
    return (
      Math.max(shareOf(`${before.slice(-2)}○`), shareOf(`${before.slice(-1)}○`) - 0.5) +
      Math.max(shareOf(`○${after.slice(0, 2)}`), shareOf(`○${after.slice(0, 1)}`) - 0.5)
    );
  };

  let [best, found] = [LEAST, undefined as Place | undefined];
  const consider = (from: number, to: number, likelihood: number, known = '') => {
    const name = text.slice(from, to);
    if (NO_NAME.test(name.replace(known, '')) || !/\p{L}.*\p{L}/u.test(name)) return;
    const score = fit(from, to) + Math.log(to - from) / 2 + likelihood;
    if (score > best) [best, found] = [score, [from, to]];
  };

  for (const [at, { to }] of signs.entries()) {
    const known = goodsAtEnd(text.slice(0, to));
    const first = signs.findIndex(({ from }) => from === to - known.length);
    if (!known || first < 0) continue;
    // "热" in "热收缩膜" belongs to the name, although only "收缩膜" is known; so does "饼" in "鲜花饼".
    for (const more of [0, 1, 2])
      if (first >= more) consider(signs[first - more]!.from, to, KNOWN - more * LONGER, known);
    const next = signs[at + 1];
    if (next) consider(to - known.length, next.to, KNOWN - LONGER, known);
  }
  if (found) return withNeighbours(text, found);

  const isForeign = !/\p{sc=Han}/u.test(text);
  for (const [at, { from }] of signs.entries()) {
    // Pairs of signs that the examples contain are hardly goods.
    let usual = 0;
    for (const [place, { sign, to }] of signs.slice(at, at + MAX_SIGNS).entries()) {
      if (place) usual += Math.log(1 + examples.count(signs[at + place - 1]!.sign + sign));
      if (isForeign || !/^[\w -]+$/.test(text.slice(from, to))) consider(from, to, usual / -2);
    }
  }
  return found;
}

/** Adds known goods before and after: "刹车片、雨刷". */
function withNeighbours(text: string, [from, to]: Place): Place {
  const before = JOINT.test(text[from - 1] ?? '') ? goodsAtEnd(text.slice(0, from - 1)) : '';
  const rest = JOINT.test(text[to] ?? '') ? text.slice(to + 1) : '';
  const after = Array.from(rest, (_, at) => rest.slice(0, at + 1)).findLast(
    (name) => goodsAtEnd(name) === name,
  );
  return [before ? from - before.length - 1 : from, after ? to + after.length + 1 : to];
}
