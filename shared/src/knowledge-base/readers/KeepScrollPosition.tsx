import { useLayoutEffect, type RefObject } from 'react';

/** A paragraph and its distance from the top of the scrolling column. */
interface Line {
  text: string;
  top: number;
}
export type Lines = readonly Line[];

const linesOf = (text: Element | null | undefined, column: HTMLElement): Line[] => {
  const columnTop = column.getBoundingClientRect().top;
  return [...(text?.children ?? [])].map((line) => ({
    text: line.textContent,
    top: line.getBoundingClientRect().top - columnTop,
  }));
};

interface KeepScrollPositionProps {
  column: RefObject<HTMLElement | null>;
  /** The paragraphs of the previous text, from the top of the column on. */
  saved: RefObject<Lines>;
}

/**
 * Keeps the scroll position when a text is replaced by its next version: the first visible paragraph that both versions
 * contain stays at its place.
 */
export function KeepScrollPosition({ column, saved }: KeepScrollPositionProps) {
  useLayoutEffect(() => {
    const box = column.current;
    if (!box) return;
    const text = () => box.querySelector('#article-body > :first-child');
    const lines = linesOf(text(), box);
    const findUnique = ({ text: target }: Line) => {
      const same = lines.filter((line) => line.text === target);
      return same.length === 1 ? same[0] : undefined;
    };
    const before = saved.current.find(findUnique);
    const current = before && findUnique(before);
    if (before && current) box.scrollBy({ top: current.top - before.top, behavior: 'instant' });
    // Cleanup runs while the old text is still laid out. At the beginning of a text there is nothing to restore.
    return () => {
      const old = linesOf(text(), box);
      const first = old.findLastIndex(({ top }) => top < 0);
      saved.current = first < 0 ? [] : old.slice(first).filter((line) => line.text);
    };
  }, [column, saved]);
  return null;
}
