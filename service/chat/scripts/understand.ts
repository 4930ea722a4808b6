import { withoutMarkets } from '../../prospects/markets';
import { wordsForGoods } from '../../trade/find-goods';
import { EXAMPLES } from './examples';

/** What a user wants: a kind of work, or only to talk. */
export type Wish = keyof typeof EXAMPLES;

/** The signs of a text, alone and with their neighbours. All companies and all numbers count as the same. */
function featuresOf(text: string): string[] {
  const plain = text
    .replaceAll(/[A-Z][\p{Script=Latin}&.'-]*(?: [A-Z&][\p{Script=Latin}&.'-]*)+/gu, '@')
    .replaceAll(/[\d,.]+|[一两二三四五六七八九十几]+(?=[家个封])/g, '#')
    .replaceAll(/[\s，。、；：,.;:]+/g, ' ')
    .toLowerCase();
  const signs = ` ${plain.trim()} `.match(/[a-z]+|./gu) ?? [];
  const groups = [1, 2, 3].flatMap((size) => signs.map((_, at) => signs.slice(at, at + size).join('')));
  return [...new Set(groups)].filter((group) => group.trim());
}

/** Prepares the comparison with the examples: rare features tell more than common ones. */
function learn() {
  const examples = Object.entries(EXAMPLES).flatMap(([wish, texts]) =>
    withoutMarkets(texts)
      .trim()
      .split(/[|\n]/)
      .map((text) => ({ wish: wish as Wish, features: new Set(featuresOf(text)) })),
  );
  const counts = new Map<string, number>();
  for (const { features } of examples)
    for (const feature of features) counts.set(feature, (counts.get(feature) ?? 0) + 1);
  const weigh = (features: Iterable<string>) =>
    [...features].reduce(
      (sum, feature) =>
        sum + Math.log((examples.length + 1) / ((counts.get(feature) ?? examples.length) + 1)) ** 2,
      0,
    );
  return { weigh, examples: examples.map((example) => ({ ...example, weight: weigh(example.features) })) };
}
let learned: ReturnType<typeof learn> | undefined;

/** Number of examples that decide. */
const NEIGHBOURS = 5;

/** What the text may ask for, the likeliest first; the shares add up to 1. Empty if it resembles no example. */
export function understand(text: string): { wish: Wish; share: number }[] {
  const { weigh, examples } = (learned ??= learn());
  const features = featuresOf(withoutMarkets(text.replace(wordsForGoods(text) || '○', '○')));
  const nearest = examples
    .map(({ wish, features: known, weight }) => ({
      wish,
      likeness: weigh(features.filter((feature) => known.has(feature))) ** 2 / (weight || 1),
    }))
    .toSorted((one, other) => other.likeness - one.likeness)
    .slice(0, NEIGHBOURS);
  const total = nearest.reduce((sum, { likeness }) => sum + likeness, 0);
  return [...new Set(nearest.map(({ wish }) => wish))]
    .map((wish) => ({
      wish,
      share: nearest.reduce((sum, one) => sum + (one.wish === wish ? one.likeness : 0), 0) / (total || 1),
    }))
    .filter(({ share }) => share > 0)
    .toSorted((one, other) => other.share - one.share);
}
