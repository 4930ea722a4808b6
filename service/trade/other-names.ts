import { listInEnglish } from './goods';
import lines from './other-names.txt?raw';
import { cityInEnglish } from './places';
import { partInEnglish, read } from './words';

interface Name {
  /** What it can be in a Chinese text. */
  pattern: string;
  translate(chinese: string): string | undefined;
}
/** One or more names of a group: "德国、法国和波兰". */
function namesOf(group: string): [string, Name] {
  const [heading = ''] = group.split('\n', 1);
  const names = new Map([...read(group)].map(([chinese, english]) => [chinese.toLowerCase(), english]));
  const one = [...names.keys()].toSorted((a, b) => b.length - a.length).join('|');
  return [
    heading.slice(1, -1),
    {
      pattern: `(?:${one})(?:[、和与及跟的]*(?:${one}))*`,
      translate: (text) =>
        listInEnglish((text.match(new RegExp(one, 'g')) ?? []).map((name) => names.get(name)!)),
    },
  ];
}
const same = (text: string) => text.toUpperCase();

/** Names that stand in wordings of `claims.txt`: "{part}用{material}做的" for "手柄用橡木做的". */
export const OTHER_NAMES: Readonly<Record<string, Name>> = {
  ...Object.fromEntries(lines.split('\n\n').map(namesOf)),
  part: {
    pattern: '.+?',
    /** Also "软管和支架". */
    translate(text) {
      const names = text.split(/[、和与及跟]/).map(partInEnglish);
      return partInEnglish(text) ?? (names.every(Boolean) ? listInEnglish(names as string[]) : undefined);
    },
  },
  city: { pattern: '.{2,6}?', translate: cityInEnglish },
  standard: {
    pattern: String.raw`(?:en|astm|ansi|din|jis|bs|as|iec|sae|api|ul|iso|gb)[ /-]?[a-z]?[\d.-]+|bifma|dot|ece|cpsia|prop ?65`,
    translate: same,
  },
  /** "PN16" */
  code: { pattern: String.raw`[a-z]+\d[\d.]*`, translate: same },
};
