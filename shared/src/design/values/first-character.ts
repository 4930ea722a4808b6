/** The one character that stands for a name, as the reader sees it: a flag or an accented letter counts as one. */
export function getFirstCharacter(name: string | null | undefined): string {
  const text = name?.trim();
  if (!text) return '';
  const first =
    typeof Intl.Segmenter === 'function'
      ? new Intl.Segmenter(undefined, { granularity: 'grapheme' }).segment(text).containing(0)?.segment
      : String.fromCodePoint(text.codePointAt(0) ?? 0);
  return (first ?? '').replace(/^[a-z]$/, (letter) => letter.toUpperCase());
}
