import { useLayoutEffect, type RefObject } from 'react';

/** A paragraph, and how far below the top of the column it stands. */
interface Line {
  text: string;
  below: number;
}
export type Lines = readonly Line[];

const linesOf = (text: Element | null | undefined, column: HTMLElement): Line[] => {
  const { top } = column.getBoundingClientRect();
  return [...(text?.children ?? [])].map((line) => ({
    text: line.textContent,
    below: line.getBoundingClientRect().top - top,
  }));
};

interface ReadingPlaceProps {
  column: RefObject<HTMLElement | null>;
  /** What the text before this one had from the top of the column on. */
  kept: RefObject<Lines>;
}

/**
 * Stands in a text that gives way to another one as a whole, and keeps the reader's place: the first paragraph there
 * that both have stays where it stood.
 */
export function ReadingPlace({ column, kept }: ReadingPlaceProps) {
  useLayoutEffect(() => {
    const box = column.current;
    if (!box) return;
    const text = () => box.querySelector('#article-body > :first-child');
    const lines = linesOf(text(), box);
    const only = ({ text: wanted }: Line) => {
      const same = lines.filter((line) => line.text === wanted);
      return same.length === 1 ? same[0] : undefined;
    };
    const before = kept.current.find(only);
    const now = before && only(before);
    if (before && now) box.scrollBy({ top: now.below - before.below, behavior: 'instant' });
    // Runs while the old text still has its place. Where its beginning is in sight, nothing needs to move.
    return () => {
      const old = linesOf(text(), box);
      const first = old.findLastIndex(({ below }) => below < 0);
      kept.current = first < 0 ? [] : old.slice(first).filter((line) => line.text);
    };
  }, [column, kept]);
  return null;
}
