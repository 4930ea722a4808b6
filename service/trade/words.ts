import endingLines from './endings.txt?raw';
import goodsLines from './goods.txt?raw';
import kindLines from './kinds.txt?raw';

/** Reads lines with a Chinese and an English name. */
export const read = (lines: string): Map<string, string> =>
  new Map(Array.from(lines.matchAll(/(.+)\t(.+)/g), ([, chinese, english]) => [chinese!, english!]));
/** Goods with their English names. */
const GOODS = read(goodsLines);
/** English names of goods after other words: "刀片" are "blades" in "割草机刀片", but "razor blades" alone. */
const ENDINGS = new Map([...GOODS, ...read(endingLines)]);
/** Words that stand before any goods: uses, materials, users and qualities. English has them in the reverse order. */
const KINDS = kindLines.split('\n\n').map(read);

/** "bicycles" is "bicycle" in "bicycle lamps". */
const singular = (english: string): string =>
  english
    .replace(/(?<=\w\w)ies$/, 'y')
    .replace(/(?<=ss|sh|ch|x|[mtg]o|lens|bus|gas)es$|(?<!s|ga|[gptr]u|shorts|jean|scissor)s$/, '')
    .replace(/(?<=kni)v|(?<=shel|scar|lea)ve$/, 'f');
/** Kinds and other goods, which may stand before goods, with their English: "自行车" in "自行车灯". */
const MODIFIERS = new Map([
  ...[...ENDINGS].flatMap(([name, english]) => (name.length > 1 ? [[name, singular(english)] as const] : [])),
  ...KINDS.flatMap((kinds) => [...kinds]),
]);
/** The group of a kind, -1 for uses and goods. */
const placeOf = (modifier: string): number => KINDS.slice(1).findIndex((kinds) => kinds.has(modifier));
/** What kinds are called before goods: "竹制". */
export const KIND_NAMES = new Map(KINDS.toReversed().flatMap((kinds) => [...kinds]));
const NAMES = new Set([...GOODS.keys(), ...GOODS.values()]);
const LAST_NAMES = new Set([...NAMES, ...ENDINGS.keys()]);
/** English ones end with a space: "bamboo " in "bamboo boards". */
const MODIFIER_NAMES = new Set([...MODIFIERS].flatMap(([chinese, english]) => [chinese, `${english} `]));
/** The Chinese names of goods and of their parts. */
export const NAMES_OF_GOODS = [...new Set([...ENDINGS.keys(), ...MODIFIERS.keys()])];
const LONGEST = Math.max(...[...NAMES].map(({ length }) => length));

/** Prefers long names, few parts, and "陶瓷", "碗" to "陶", "瓷碗". */
const rate = (parts: readonly string[]): number =>
  parts.join('').length * 9 - parts.length - parts.slice(0, -1).filter(({ length }) => length < 2).length / 2;
/** The longest name of goods at the end of a text, in its parts: "不锈钢", "保温杯" in "买不锈钢保温杯". */
function partsAtEnd(text: string, names: ReadonlySet<string> = LAST_NAMES): string[] {
  let best: string[] = [];
  for (let length = 1; length <= Math.min(LONGEST, text.length); length += 1) {
    if (!names.has(text.slice(-length))) continue;
    const parts = [...partsAtEnd(text.slice(0, -length), MODIFIER_NAMES), text.slice(-length)];
    if (rate(parts) >= rate(best)) best = parts;
  }
  return best;
}

/** The goods at the end of a text, with their modifiers; '' if there are none. */
export function goodsAtEnd(text: string): string {
  const parts = partsAtEnd(text);
  const last = parts.at(-1) ?? '';
  const hasUse = parts.slice(0, -1).some((part) => placeOf(part) < 2);
  // Two signs are needed: "柜" alone is a container, "大型设备" anything, and "扣" in "银行扣费" a verb.
  return [NAMES.has(last), last.length > 1, hasUse].filter(Boolean).length > 1 ? parts.join('') : '';
}

/** Before goods: no material or quality, which hardly change their name. */
const isUse = (modifier: string): boolean => MODIFIERS.has(modifier) && placeOf(modifier) % 2 !== 0;
const shares = new Map<string, number | undefined>();
/** How many of the known goods with a word keep its English: few of those with "支架", as "手机支架" are phone holders. */
function shareOf(word: string, isLast: boolean): number | undefined {
  const key = `${word} ${isLast}`;
  if (!shares.has(key)) {
    const english = ` ${singular((isLast ? ENDINGS : MODIFIERS).get(word) ?? word)}`.toLowerCase();
    const kept = [...GOODS].flatMap(([name, translation]) => {
      const rest = isLast ? name.slice(0, -word.length) : name.slice(word.length);
      const isAlike = isLast
        ? name.endsWith(word) && isUse(rest)
        : name.startsWith(word) && ENDINGS.has(rest);
      return isAlike ? ` ${singular(translation)}`.toLowerCase().includes(english) : [];
    });
    shares.set(key, kept.length ? kept.filter(Boolean).length / kept.length : undefined);
  }
  return shares.get(key);
}
/** Whether buyers certainly call goods so: "铁路托盘" are no trays. */
function isCertain(parts: readonly string[]): boolean {
  const [last = '', ...others] = parts.toReversed();
  const uses = others.filter(isUse);
  // A single character can mean too much: "橡木桶" are barrels, "塑料桶" drums.
  if (others.length && !uses.length && last.length > 1) return true;
  const share = shareOf(last, true);
  // "花椒油辣椒酱" are two goods.
  const isKnown = (use: string) => KIND_NAMES.has(use) || (shareOf(use, false) ?? share ?? 0) >= 0.5;
  return (share ?? last.length - 1) >= (others.length ? 0.6 : 0.8) && uses.every(isKnown);
}

function translate(parts: readonly string[]): string | undefined {
  const goods = parts.at(-1);
  return (
    goods &&
    parts
      .slice(0, -1)
      .toSorted((one, other) => placeOf(other) - placeOf(one))
      .map((part) => MODIFIERS.get(part)!)
      .concat(ENDINGS.get(goods) ?? goods)
      .join(' ')
      // "vacuum steel vacuum flasks"
      .replaceAll(/(?<![\w-])([\w-]+) (?=(?:.* )?\1s?\b)/g, '')
  );
}
/** The parts of a whole name; none if any is unknown. */
function partsOf(words: string): string[] {
  const parts = partsAtEnd(words);
  return parts.join('') === words ? parts : [];
}
/** The English name of goods: "宠物不锈钢碗" is "stainless steel pet bowls". Undefined if any part of the name is unknown or uncertain. */
export function translateGoods(name: string): string | undefined {
  // "大棚用的遮阳网", "铜制水龙头"
  const forms = [/[\s的]/g, /\s|用?的/g, /[\s的]|(?<=.)[制质]/g].map((empty) => name.replaceAll(empty, ''));
  const known = forms.map((form) => GOODS.get(form)).find(Boolean);
  return known ?? translate(forms.map(partsOf).find((parts) => parts.length > 0 && isCertain(parts)) ?? []);
}
/** The English name of a part of other goods. */
export const partInEnglish = (name: string): string | undefined =>
  translate(partsOf(name.replaceAll(/[\s的]/g, '')));
