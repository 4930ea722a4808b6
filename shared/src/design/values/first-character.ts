/** The first visible character of a name; flags and accented letters count as one character. */
export function getFirstCharacter(name: string | null | undefined): string {
  const text = name?.trim();
  if (!text) return '';
  const first =
    typeof Intl.Segmenter === 'function'
      ? new Intl.Segmenter(undefined, { granularity: 'grapheme' }).segment(text).containing(0)?.segment
      : String.fromCodePoint(text.codePointAt(0) ?? 0);
  return (first ?? '').replace(/^[a-z]$/, (letter) => letter.toUpperCase());
}
