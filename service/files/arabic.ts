/** Letter forms, from Unicode's list: alone, at the end of a word, at its beginning, and between two letters. */
const FORMS = new Map<string, string[]>();
for (const [first, last] of [
  [0xfb50, 0xfbb1],
  [0xfe80, 0xfefc],
] as const)
  for (let code = first; code <= last; code += 1) {
    const form = String.fromCharCode(code);
    const letter = form.normalize('NFKC');
    if (letter !== form) FORMS.set(letter, [...(FORMS.get(letter) ?? []), form]);
  }

const joinsNext = (letter = ''): boolean => FORMS.get(letter)?.length === 4;
const joinsPrevious = (letter = ''): boolean => (FORMS.get(letter)?.length ?? 0) > 1;

/** Words in a row, with the punctuation between them, which are read from the right. */
export const ARABIC = /(\p{sc=Arabic}[\p{sc=Arabic}\p{M}ـ،؛؟]*(?:[ .,:!-]+[\p{sc=Arabic}\p{M}ـ،؛؟]+)*)/u;

/** Arabic text as it is drawn: joined letters, from left to right. Vowel marks, which readers do without, are omitted. */
export function drawnArabic(text: string): string {
  // Lam and alef share one form.
  const letters = text.replaceAll(/[\p{M}ـ]/gu, '').match(/ل[اأإآ]|./gsu) ?? [];
  return letters
    .map((letter, index) => {
      const isAfter = joinsNext(letters[index - 1]) && joinsPrevious(letter);
      const isBefore = joinsNext(letter) && joinsPrevious(letters[index + 1]);
      return FORMS.get(letter)?.[Number(isAfter) + (isBefore ? 2 : 0)] ?? letter;
    })
    .toReversed()
    .join('');
}
