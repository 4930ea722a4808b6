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
/** Kinds and other goods, which may stand before goods, with their English: "自行车" in "自行车灯". */
const MODIFIERS = new Map([
  ...[...GOODS]
    .filter(([chinese]) => chinese.length > 1)
    .map(([chinese, english]) => [chinese, singular(english)] as const),
  ...KINDS,
]);
const NAMES = new Set([...GOODS.keys(), ...GOODS.values()]);
/** English ones end with a space: "bamboo " in "bamboo boards". */
const MODIFIER_NAMES = new Set([...MODIFIERS].flatMap(([chinese, english]) => [chinese, `${english} `]));
const LONGEST = Math.max(...[...NAMES].map(({ length }) => length));

/** The longest of some names at the end of a text. */
function nameAtEnd(text: string, names: ReadonlySet<string>): string {
  let length = Math.min(LONGEST, text.length);
  while (length > 0 && !names.has(text.slice(-length))) length -= 1;
  return length ? text.slice(-length) : '';
}

function modifiersAtEnd(text: string): string {
  const last = nameAtEnd(text, MODIFIER_NAMES);
  return last && modifiersAtEnd(text.slice(0, -last.length)) + last;
}

/** The goods at the end of a text, with their modifiers: "不锈钢保温杯" in "买不锈钢保温杯"; '' if there are none. */
export function goodsAtEnd(text: string): string {
  const goods = nameAtEnd(text, NAMES);
  const name = goods && modifiersAtEnd(text.slice(0, -goods.length)) + goods;
  // "柜" alone is a container.
  return name.length > 1 ? name : '';
}

/** Whether a name ends with known goods: "户外家具". One character is not enough: "部门" is no kind of "门". */
export const endsWithGoods = (name: string): boolean => nameAtEnd(name, NAMES).length > 1;

/** The English name of goods: "竹砧板" is "bamboo chopping boards". Undefined if any part of the name is unknown. */
export function translateGoods(name: string): string | undefined {
  const words = name.replaceAll(/[\s的]/g, '');
  const known = GOODS.get(words);
  if (known) return known;
  const goods = nameAtEnd(words, NAMES);
  const modifiers = goods && translateModifiers(words.slice(0, -goods.length));
  if (!modifiers) return undefined;
  const english = GOODS.get(goods) ?? goods;
  return english.startsWith(`${modifiers} `) ? english : `${modifiers} ${english}`;
}
function translateModifiers(words: string): string | undefined {
  const last = nameAtEnd(words, MODIFIER_NAMES);
  if (!last) return undefined;
  const rest = words.slice(0, -last.length);
  const before = rest ? translateModifiers(rest) : '';
  return before === undefined ? undefined : `${before} ${MODIFIERS.get(last)}`.trim();
}
