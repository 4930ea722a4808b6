import type { ReportHeading } from './headings';

interface DrawnHeading {
  level: number;
  text: string;
}

/** Marks, escapes and formulas are drawn in other signs than they are written in. */
const lettersOf = (text: string): string => text.toLowerCase().replaceAll(/[^\p{L}\p{N}]/gu, '');

/**
 * Finds for each heading of the contents the place among the drawn ones; -1 where there is none. More is drawn than the
 * contents hold: a line above "---" looks like a heading too, and so do those in quotes and lists.
 */
export function pairHeadings(headings: readonly ReportHeading[], drawn: readonly DrawnHeading[]): number[] {
  const letters = drawn.map(({ text }) => lettersOf(text));
  let next = 0;
  const places = headings.map(({ level, text }) => {
    const wanted = lettersOf(text);
    const at = drawn.findIndex(
      (one, index) => index >= next && one.level === level && letters[index] === wanted,
    );
    if (at >= 0) next = at + 1;
    return at;
  });
  // One whose text is drawn in another way stands between its neighbours.
  let last = -1;
  return places.map((place, index) => {
    if (place < 0) {
      const end = places.slice(index + 1).find((later) => later >= 0) ?? drawn.length;
      place = drawn.findIndex(({ level }, at) => at > last && at < end && level === headings[index]?.level);
    }
    if (place >= 0) last = place;
    return place;
  });
}
