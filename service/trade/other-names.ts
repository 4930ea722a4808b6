import lines from './other-names.txt?raw';
import { partInEnglish, read } from './words';

type Names = ReadonlyMap<string, string>;
const [PLACES, MATERIALS, BRANDS] = lines.split('\n\n').map(read) as Names[] as [Names, Names, Names];

interface Name {
  /** What it can be in a Chinese text. */
  pattern: string;
  translate(chinese: string): string | undefined;
}
const oneOf = (names: Names): Name => ({
  pattern: [...names.keys()].join('|'),
  translate: (chinese) => names.get(chinese) ?? names.get(chinese.toUpperCase()),
});
const places = oneOf(PLACES);
const same = (chinese: string) => chinese.toUpperCase();

/** Names that stand in wordings of `claims.txt`: "{part}用{material}做的" for "手柄用橡木做的". */
export const OTHER_NAMES: Readonly<Record<string, Name>> = {
  part: { pattern: '.+?', translate: partInEnglish },
  /** "德国、法国和波兰" */
  place: {
    pattern: `(?:${places.pattern})(?:[、和与及跟]+(?:${places.pattern}))*`,
    translate: (list) =>
      new Intl.ListFormat('en-GB').format(list.split(/[、和与及跟]+/).map((name) => PLACES.get(name)!)),
  },
  material: oneOf(MATERIALS),
  brand: oneOf(BRANDS),
  standard: {
    pattern: String.raw`(?:EN|ASTM|ANSI|DIN|JIS|BS|AS|IEC|SAE|API)[ /-]?[A-Z]?[\d.-]+|BIFMA|DOT|ECE|CPSIA|PROP ?65`,
    translate: same,
  },
  /** "PN16" */
  code: { pattern: String.raw`[A-Z]+\d[\d.]*`, translate: same },
};
