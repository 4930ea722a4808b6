/** How many of a text's letters outside ASCII, as a share from 0 to 1, look right in an encoding. */
type Score = (text: string) => number;

/** The characters of a range of byte pairs. */
function charactersOf(encoding: string, [firstLead, lastLead]: [number, number], leastTrail: number) {
  const bytes: number[] = [];
  for (let lead = firstLead; lead <= lastLead; lead += 1)
    for (let trail = leastTrail; trail <= 0xfe; trail += 1)
      if (trail < 0x7f || trail > 0xa0) bytes.push(lead, trail);
  return new Set(new TextDecoder(encoding).decode(Uint8Array.from(bytes)));
}

/** Both Chinese encodings list the common characters first. Read in the other one, a text has mostly rare ones. */
function chineseScore(encoding: string, leads: [number, number], leastTrail: number): Score {
  let common: Set<string> | undefined;
  return (text) => {
    common ??= charactersOf(encoding, leads, leastTrail);
    const letters = text.match(/\P{ASCII}/gu) ?? [];
    const value = (letter: string) =>
      common?.has(letter) || /[\u3000-\u303F\uFF00-\uFFEF]/.test(letter)
        ? 1
        : /\p{sc=Han}/u.test(letter)
          ? 0.5
          : 0;
    return letters.reduce((sum, letter) => sum + value(letter), 0) / letters.length;
  };
}

const countLetters = (words: string[]): number => words.join('').match(/\P{ASCII}/gu)?.length ?? 0;
/** Counts the letters of words that match. */
const wordScore =
  (word: RegExp): Score =>
  (text) => {
    const words = (text.match(/[A-Za-z\P{ASCII}]+/gu) ?? [])
      .map((one) => one.replaceAll(/[\u00A0«»„“”‘’–—…№®™°]/g, ''))
      .filter((one) => /\P{ASCII}/u.test(one));
    return countLetters(words.filter((one) => word.test(one))) / Math.max(1, countLetters(words));
  };
/** Latin words have ASCII letters beside the accented ones. */
const latinScore = (accented: string): Score =>
  wordScore(new RegExp(`^(?:[${accented}]{1,2}|(?=.*[a-z])[a-z${accented}]+)$`, 'i'));

/** Of encodings with equal scores, the first is used. */
const ENCODINGS: [encoding: string, score: Score][] = [
  // Western European and Turkish: apart from Icelandic letters, this contains Windows-1252.
  ['windows-1254', latinScore('àáâãäåæçèéêëğìíîïıİñòóôõöøşùúûüÿœšß')],
  ['gb18030', chineseScore('gb18030', [0xb0, 0xd7], 0xa1)],
  ['big5', chineseScore('big5', [0xa4, 0xc6], 0x40)],
  ['windows-1251', wordScore(/^(?:[А-ЯЁІЇЄҐ]?[а-яёіїєґ]+|[А-ЯЁІЇЄҐ]+)$/)],
  ['windows-1250', latinScore('ąćęłńóśźżáéíýčďěňřšťůúžľĺŕôäöüőűâăîșțşţđß')],
];

/** Enough to recognise an encoding. */
const SAMPLE_SIZE = 50_000;

/** UTF-16 without a byte order mark: one byte of each ASCII character is zero, always on the same side. */
function findUtf16(content: Uint8Array): string | undefined {
  const sample = content.subarray(0, SAMPLE_SIZE);
  const hasZeroAt = (side: number) => sample.some((byte, index) => byte === 0 && index % 2 === side);
  const [first, second] = [hasZeroAt(0), hasZeroAt(1)];
  return first === second ? undefined : first ? 'utf-16be' : 'utf-16le';
}

/** Decodes text of unknown encoding: Unicode, or an older encoding for Chinese or European languages. */
export function decodeText(content: Uint8Array): string {
  const [first, second] = content;
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(content);
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(content);
  const utf16 = findUtf16(content);
  if (utf16) return new TextDecoder(utf16).decode(content);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    const start = content.findIndex((byte) => byte > 0x7f);
    const sample = content.subarray(start, start + SAMPLE_SIZE);
    const scores = ENCODINGS.map(([encoding, score]) => score(new TextDecoder(encoding).decode(sample)));
    const [encoding] = ENCODINGS[scores.indexOf(Math.max(...scores))] ?? [];
    return new TextDecoder(encoding).decode(content);
  }
}
