import lines from './pinyin.txt?raw';

/** The syllables by the characters that stand behind them. */
const SYLLABLES = new Map(
  Array.from(lines.matchAll(/(\w+) (.+)/g)).flatMap(([, syllable = '', signs = '']) =>
    Array.from(signs, (sign) => [sign, syllable] as const),
  ),
);

/** A name in Pinyin: "Ningbo". */
export function readPinyin(name: string): string {
  const text = Array.from(name, (sign, at) =>
    (SYLLABLES.get(sign) ?? '').replace(/^(?=[aeo])/, at ? '’' : ''),
  ).join('');
  return text.charAt(0).toUpperCase() + text.slice(1);
}
