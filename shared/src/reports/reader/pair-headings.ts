import type { ReportHeading } from './headings';

interface RenderedHeading {
  level: number;
  text: string;
}

/** Compares letters and digits only: marks, escapes and formulas render differently from their source. */
const lettersOf = (text: string): string => text.toLowerCase().replaceAll(/[^\p{L}\p{N}]/gu, '');

/**
 * Finds the index of each heading among the rendered ones; -1 if there is none. More headings are rendered
 * than listed: lines above "---", and headings in quotes and lists.
 */
export function pairHeadings(
  headings: readonly ReportHeading[],
  rendered: readonly RenderedHeading[],
): number[] {
  const letters = rendered.map(({ text }) => lettersOf(text));
  let next = 0;
  const indexes = headings.map(({ level, text }) => {
    const target = lettersOf(text);
    const renderedIndex = rendered.findIndex(
      (one, index) => index >= next && one.level === level && letters[index] === target,
    );
    if (renderedIndex >= 0) next = renderedIndex + 1;
    return renderedIndex;
  });
  // A heading whose text renders differently is found by its level, between its neighbours.
  let last = -1;
  return indexes.map((found, index) => {
    if (found < 0) {
      const end = indexes.slice(index + 1).find((later) => later >= 0) ?? rendered.length;
      found = rendered.findIndex(
        ({ level }, renderedIndex) =>
          renderedIndex > last && renderedIndex < end && level === headings[index]?.level,
      );
    }
    if (found >= 0) last = found;
    return found;
  });
}
