const INITIALS = 'abcdefghjklmnopqrstwxyz';
/** The first character of each initial in pinyin order. */
const FIRST_OF_INITIAL = Array.from('阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥扨它穵夕丫帀');
const byPinyin = new Intl.Collator('zh-CN-u-co-pinyin');

/** "德国" becomes "dg"; other characters stay unchanged. */
export const getPinyinInitials = (text: string): string =>
  Array.from(text.toLowerCase())
    .map((character) => {
      if (!/\p{Script=Han}/u.test(character)) return character;
      const index = FIRST_OF_INITIAL.findLastIndex((first) => byPinyin.compare(first, character) <= 0);
      return INITIALS[index] ?? character;
    })
    .join('');

/**
 * Finds the row for typed letters, or -1. A single letter moves to the next match; with further letters the search
 * starts at the current row.
 */
export function findTypedOption(labels: readonly string[], typed: string, from: number): number {
  const text = typed.toLowerCase();
  const start = text.length === 1 ? from + 1 : Math.max(from, 0);
  for (let step = 0; step < labels.length; step += 1) {
    const index = (start + step) % labels.length;
    const label = labels[index] ?? '';
    if (label.toLowerCase().startsWith(text) || getPinyinInitials(label.slice(0, text.length)) === text)
      return index;
  }
  return -1;
}
