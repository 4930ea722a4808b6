import lines from './pinyin.txt?raw';

const SYLLABLES = new Map(
  lines
    .trim()
    .split('\n')
    .flatMap((line) => {
      const [syllable = '', signs = ''] = line.split(' ');
      return Array.from(signs, (sign) => [sign, syllable] as const);
    }),
);

/** A name in Pinyin: "Ningbo". */
export function readPinyin(name: string): string {
  const text = Array.from(name, (sign, at) =>
    (SYLLABLES.get(sign) ?? '').replace(/^(?=[aeo])/, at ? '’' : ''),
  ).join('');
  return text.charAt(0).toUpperCase() + text.slice(1);
}
