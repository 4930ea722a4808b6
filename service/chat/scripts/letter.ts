import { asideIn } from '../../edit-requests/asides';
import { contentOf, partsOf } from '../../edit-requests/read-request';
import { readOffer } from '../../outreach/texts/offers';
import { goodsFor } from '../../outreach/texts/prices';
import { claimInEnglish } from '../../trade/claims';
import { RECEIVED_MAIL } from '../../trade/company-facts';
import type { Trade } from '../../trade/example';
import { nameOfOwn, UNNAMED } from '../../trade/goods';
import { phraseIn, readGroups } from '../../trade/other-names';
import { translateGoods } from '../../trade/words';
import lines from '../knowledge/letter-facts.txt?raw';
import emptyWords from '../knowledge/letter-words.txt?raw';

/** How requests tell what stands in some gaps. "[new date]" needs no entry: it is a {date} of `other-names.txt`. */
const FACTS = readGroups(lines);
const phrasesFor = (gap: string) => {
  const kind = `{${gap.split(' ').at(-1)}}`;
  return FACTS.get(gap) ?? [[[kind], kind] as const];
};
/** What words say for a gap, with its place in them. */
const factIn = (words: string, gap: string) => phraseIn(words, phrasesFor(gap));
/** What the user has typed for a gap: "8400" is an amount in dollars. */
export const factTyped = (typed: string, gap: string): string | undefined =>
  (factIn(typed, gap) ?? factIn(`${typed}美元`, gap))?.english;

/** The values of gaps by their names. */
export type Facts = Readonly<Record<string, string>>;
export const gapsIn = (letter: string): string[] => [
  ...new Set(Array.from(letter.matchAll(/\[([^\]]+)\]/g), ([, gap = '']) => gap)),
];
/** Takes the first wording of "{on [date]|soon}" whose gaps have values, else the last. */
const chooseWordings = (letter: string, facts: Facts): string =>
  letter.replaceAll(/\{([^{}]*\|[^{}]*)\}/g, (_, wordings: string) => {
    const all = wordings.split('|');
    return all.find((one) => gapsIn(one).every((gap) => facts[gap])) ?? all.at(-1)!;
  });

/** Stands where a fact was. */
const CUT = '·';
/** Takes the facts for some gaps out of a text. The longest phrase has the most words that tell what it is for. */
function takeFacts(text: string, gaps: readonly string[]): { facts: Facts; rest: string } {
  const [longest] = gaps
    .flatMap((gap) => ({ gap, ...factIn(text, gap) }))
    .filter(({ english }) => english)
    .toSorted((one, other) => other.end! - other.start! - (one.end! - one.start!));
  if (!longest) return { facts: {}, rest: text };
  const { gap, start, end, english = '' } = longest;
  const { facts, rest } = takeFacts(
    `${text.slice(0, start)}${CUT}${text.slice(end)}`,
    gaps.filter((one) => one !== gap),
  );
  return { facts: { ...facts, [gap]: english }, rest };
}

/**
 * What remains of a text without words that say nothing more than the letter: parts, each with the name that it is without "的", "了"
 * and the like at its ends.
 */
function piecesOf(text: string, known: string) {
  const words = `${emptyWords} ${known}`
    .split(/\s+/)
    .filter(Boolean)
    .toSorted((one, other) => other.length - one.length);
  const ends = new RegExp(`^(?:${words.join('|')})|(?:${words.join('|')})$`, 'u');
  const trim = (piece: string): string => {
    const rest = piece.replace(ends, '').trim();
    return rest === piece ? piece : trim(rest);
  };
  return partsOf(text).flatMap((clause) => {
    if (asideIn(clause.replaceAll(CUT, '')) === 'sender') return [];
    const isWhole = !clause.includes(CUT);
    return clause.split(CUT).flatMap((part) => {
      const name = trim(part);
      // "让他" in "让他发水单" and "了" in "炉子坏了" belong to the sentence.
      const piece = isWhole ? contentOf(part).replace(/^原因就?是/, '') : name;
      return name.length > (isWhole ? 0 : 1) ? { name, piece } : [];
    });
  });
}

/** The goods that a piece names. "原材料涨了" tells more than a name. */
const namesGoods =
  (trade: Trade) =>
  ({ piece, name }: ReturnType<typeof piecesOf>[number]): boolean =>
    ((translateGoods(name) && factIn(name, 'place')?.end !== name.length) ||
      trade.goods.some((own) => own.name.endsWith(name))) &&
    (piece === name || !claimInEnglish(piece, trade));
/** A trade with only the goods that a request names. */
function tradeIn(named: string | undefined, trade: Trade): Trade {
  const english = named ? goodsFor(named, trade) || nameOfOwn(trade) : UNNAMED;
  return named || trade.isExample
    ? { ...trade, goods: [{ ...trade.goods[0], name: named ?? '○', english }], englishNames: [] }
    : trade;
}

/** The line of a letter with words for what it says anyway: "= 尾款 还没付". */
const KNOWN = /^= (.+)\n+/m;
/** Writes a letter with all that a request tells. What the user has `typed` for its gaps counts first. */
export function writeLetter(
  entry: string,
  request: string,
  trade: Trade,
  typed: Facts,
  gaps: readonly string[] = gapsIn(entry),
): { letter: string; facts: Facts; unknown: string[] } {
  const { facts, rest } = takeFacts(
    // "10月1-7号", "1月2上班"
    request.replace(RECEIVED_MAIL, '，').replaceAll(/(?<=月)\d+(?![\d号日])/g, '$&号'),
    gaps.filter((gap) => !/^(?:goods|more)$/.test(gap)),
  );
  const pieces = piecesOf(rest, KNOWN.exec(entry)?.[1] ?? '');
  const goods = gaps.includes('goods') ? pieces.find(namesGoods(trade)) : undefined;
  const about = tradeIn(goods?.name, trade);
  const said = readOffer(
    pieces.filter((one) => one !== goods).map(({ piece }) => piece),
    about,
  );
  const found: Facts = { ...facts, ...(goods ? { goods: nameOfOwn(about) } : {}) };
  const more = [...new Set(said.flatMap(({ english }) => english ?? []))].join(' ');
  const all = { ...found, ...(more ? { more } : {}), ...typed };
  const letter = chooseWordings(entry.replace(KNOWN, ''), all);
  const unknown = said.flatMap(({ clause, english }) => (english || asideIn(clause) ? [] : clause));
  // What this wording does not tell must be told elsewhere.
  const used = gaps.filter((gap) => !found[gap] || gapsIn(letter).includes(gap));
  return used.length < gaps.length
    ? writeLetter(entry, request, trade, typed, used)
    : { letter, facts: all, unknown };
}
