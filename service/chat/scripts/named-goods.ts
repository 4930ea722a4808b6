import { goodsAtEnd } from '../../trade/words';
import type { Examples } from '../knowledge/similarity';

/** Characters and words that the names of goods do not contain, apart from known goods. */
const NO_NAME =
  /个(?!人)|附件|[#@○这那我你他找做卖买用要想的是有在了和厂店商吗呢吧啊嘛么没不来去就都也现超代理说给为帮对把将向从到带算掺 ]|什么|怎么|多少|哪|不到|最近|近期|目前|[今去明]年|中国|开[拓发]|[拓发]展/;
/** Terms that may follow goods: "尤克里里MOQ 200把". */
const TERMS = /\b(?:MOQ|OEM|ODM|FOB|CIF|EXW|CE|FSC|FDA)\b/i;
/** Joins two goods. */
const JOINT = /^[、和与及跟]$/;
/** Longest name of unknown goods. */
const MAX_TOKENS = 8;
/** Score for containing known goods, less this much for each token beside them. */
const KNOWN = 5;
const EXTRA_TOKEN = 0.7;
/** Names with a lower score are chance. */
const MIN_SCORE = -2;

type Place = [from: number, to: number];

/** What the user says of his own company: "找越南的家具厂，我们卖铰链". */
const OWN_CLAUSE =
  /(?:我们|我家|我厂|我司|本厂|俺们?|咱们?|我(?=[做卖供出]))(?:主要|是|专门)*(?:做|卖|生产|出口|有|供|出|推|(?<=是))[^ ]+/u;

/** Finds the goods that a text names. Those that the user's company makes come first. */
export function findNamedGoods(text: string, examples: Examples): Place | undefined {
  // Words of the same length that no goods contain: "音箱" in "音箱工厂", "香菇" in "种植香菇".
  const plain = text.replaceAll('工厂', '厂厂').replaceAll(/种植(?![盆袋箱槽机])/g, '生产');
  const own = OWN_CLAUSE.exec(plain);
  const found = own && findGoods(own[0], examples);
  return found ? [own.index + found[0], own.index + found[1]] : findGoods(plain, examples);
}

/**
 * Finds goods: known ones (`trade/goods.txt`), else words whose neighbours in the text are those of ○ in the
 * examples. The numbers were chosen by trial with 700 sentences.
 */
function findGoods(text: string, examples: Examples): Place | undefined {
  // Latin words and single characters.
  const tokens = [...text.matchAll(/[\w%'-]+|./gu)].map(({ 0: token, index }) => ({
    token,
    from: index,
    to: index + token.length,
  }));

  /** How often goods stand beside some characters in the examples: for "做○", the share of "做" that ○ follows. */
  const shareOf = (withGoods: string) => {
    const neighbours = withGoods.replace('○', '');
    return Math.log((examples.count(withGoods) + 0.3) / (examples.count(neighbours) + 8));
  };
  /** How well the characters before and after a place suit goods. */
  const rateNeighbours = (from: number, to: number) => {
    const [before, after] = [` ${text.slice(0, from)}`, `${text.slice(to)} `];
    return (
      Math.max(shareOf(`${before.slice(-2)}○`), shareOf(`${before.slice(-1)}○`) - 0.5) +
      Math.max(shareOf(`○${after.slice(0, 2)}`), shareOf(`○${after.slice(0, 1)}`) - 0.5)
    );
  };

  let [best, found] = [MIN_SCORE, undefined as Place | undefined];
  const consider = (from: number, to: number, nameScore: number, known = '') => {
    const name = text.slice(from, to);
    const added = name.replace(known, '');
    if (NO_NAME.test(added) || TERMS.test(added) || !/\p{L}.*\p{L}/u.test(name)) return;
    // "水槽1.2mm厚" is about "水槽".
    if (/\p{sc=Han}\d+$/u.test(name)) return;
    const score = rateNeighbours(from, to) + Math.log(to - from) / 2 + nameScore;
    if (score > best) [best, found] = [score, [from, to]];
  };

  const knownGoods = tokens.flatMap(({ to }, at) => {
    const known = goodsAtEnd(text.slice(0, to));
    const first = tokens.findIndex(({ from }) => from === to - known.length);
    return known && first >= 0 ? { known, first, at, to } : [];
  });
  for (const { known, first, at, to } of knownGoods) {
    // "LED灯" is only a part of "LED灯带".
    if (knownGoods.some((other) => other.at > at && other.first <= first)) continue;
    // "热" in "热收缩膜" belongs to the name, although only "收缩膜" is known; so do "汽车油位" in "汽车油位传感器" and "饼" in "鲜花饼".
    for (const [start, { from }] of tokens.slice(0, first + 1).entries()) {
      const end = knownGoods.find((other) => other.first === start && other.at < first)?.at ?? start - 1;
      if (first - end < 6) consider(from, to, KNOWN - (first - end - 1) * EXTRA_TOKEN, known);
    }
    for (const [more, next] of tokens.slice(at + 1, at + 4).entries())
      consider(to - known.length, next.to, KNOWN - (more + 1) * EXTRA_TOKEN, known);
  }
  if (found) return withNeighbours(text, found);

  const isForeign = !/\p{sc=Han}/u.test(text);
  for (const [at, { from }] of tokens.entries()) {
    // Words that the examples contain are hardly goods.
    let familiarity = 0;
    for (const [index, { token, to }] of tokens.slice(at, at + MAX_TOKENS).entries()) {
      if (index) familiarity += Math.log(1 + examples.count(tokens[at + index - 1]!.token + token));
      // A Latin word in a Chinese text is rather a term: "FOB".
      if (isForeign || !/^[\w -]+$/.test(text.slice(from, to))) consider(from, to, -familiarity / 2);
    }
  }
  return found;
}

/** Adds known goods before and after: "刹车片、雨刷". */
function withNeighbours(text: string, [from, to]: Place): Place {
  const before = JOINT.test(text[from - 1] ?? '') ? goodsAtEnd(text.slice(0, from - 1)) : '';
  const rest = JOINT.test(text[to] ?? '') ? text.slice(to + 1) : '';
  const after = Array.from(rest, (_, at) => rest.slice(0, at + 1)).findLast((one) => goodsAtEnd(one) === one);
  return [before ? from - before.length - 1 : from, after ? to + after.length + 1 : to];
}
