import goodsLines from './goods.txt?raw';
import kindLines from './kinds.txt?raw';

const read = (lines: string): ReadonlyMap<string, string> =>
  new Map(
    lines
      .trim()
      .split('\n')
      .map((line) => line.split('\t') as [string, string]),
  );
/** Goods with their English names. */
const GOODS = read(goodsLines);
/** Materials, uses and qualities, which stand before any goods: "竹" in "竹砧板". */
const KINDS = read(kindLines);

/** "bicycles" is "bicycle" in "bicycle lamps". */
const singular = (english: string): string =>
  english.replace(/ies$/, 'y').replace(/(?<=ss|sh|ch|x)es$|(?<!s)s$/, '');
/** What may stand before goods, by its Chinese name: kinds, and other goods: "自行车" in "自行车灯". */
const MODIFIERS = new Map([
  ...[...GOODS]
    .filter(([chinese]) => chinese.length > 1)
    .map(([chinese, english]) => [chinese, singular(english)] as const),
  ...KINDS,
]);
const NAMES = new Set([...GOODS.keys(), ...GOODS.values()]);
const MODIFIER_NAMES = new Set([...MODIFIERS].flatMap(([chinese, english]) => [chinese, `${english} `]));
const LONGEST = Math.max(...[...NAMES].map(({ length }) => length));

/** The longest of some names at the end of a text. */
function nameAtEnd(text: string, names: ReadonlySet<string>): string {
  let length = Math.min(LONGEST, text.length);
  while (length > 0 && !names.has(text.slice(-length))) length -= 1;
  return length ? text.slice(-length) : '';
}

/** The goods at the end of a text, with what stands before them: "不锈钢保温杯" in "买不锈钢保温杯"; '' if there are none. */
export function goodsAtEnd(text: string): string {
  let name = nameAtEnd(text, NAMES);
  let modifier = name;
  while (modifier) {
    modifier = nameAtEnd(text.slice(0, -name.length), MODIFIER_NAMES);
    name = modifier + name;
  }
  // "柜" alone is a container.
  return name.length > 1 ? name : '';
}

/** Whether a name ends with goods of the table: "户外家具". A single sign is not enough: "部门" is no door. */
export const endsWithGoods = (name: string): boolean => nameAtEnd(name, NAMES).length > 1;

/** The English name of goods in lower case; undefined for unknown ones, since joined translations of words are often wrong. */
export function translateGoods(name: string): string | undefined {
  const words = name.replaceAll(/[\s的]/g, '');
  const known = GOODS.get(words);
  if (known) return known;
  const goods = nameAtEnd(words, NAMES);
  const modifiers = goods && words.slice(0, -goods.length);
  if (!modifiers) return undefined;
  const before = translateModifiers(modifiers);
  const english = GOODS.get(goods);
  return before && english?.startsWith(`${before} `) ? english : before && `${before} ${english}`;
}
function translateModifiers(words: string): string | undefined {
  const last = nameAtEnd(words, MODIFIER_NAMES);
  const rest = words.slice(0, words.length - last.length);
  const before = last && rest ? translateModifiers(rest) : '';
  return last && before !== undefined ? `${before} ${MODIFIERS.get(last)}`.trim() : undefined;
}
