import type { Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';

const PAUSE_MS = 100;
const SETTLING_FRAMES = 3;
/** Positions in the viewport, as shares of its height; several, because one may be between two paragraphs. */
const READING_POSITIONS = [0.33, 0.4, 0.5];

/** Keeps the line that the user is reading in place when the width of the list changes and all text wraps again. */
export function useKeepLineInPlace(
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
): void {
  const onResize = useRef<() => void>(undefined);
  useOnLayout(box, () => onResize.current?.());
  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    let line: { element: Element; top: number } | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const topOf = (element: Element) =>
      element.getBoundingClientRect().top - view.getBoundingClientRect().top;
    const findLine = () => {
      const { left, top, width, height } = view.getBoundingClientRect();
      // The smallest element, because lines inside a large one would still move.
      const [element] = READING_POSITIONS.flatMap((level) =>
        document.elementsFromPoint(left + width / 2, top + height * level),
      )
        .filter((candidate) => view.contains(candidate) && candidate.closest('article'))
        .toSorted((one, other) => one.getBoundingClientRect().height - other.getBoundingClientRect().height);
      line = element && list.getDistanceFromEnd() > AT_END ? { element, top: topOf(element) } : null;
    };
    const findLineLater = () => {
      clearTimeout(timer);
      timer = setTimeout(findLine, PAUSE_MS);
    };
    const restoreLine = () => {
      const moved = line?.element.isConnected ? topOf(line.element) - line.top : 0;
      if (Math.abs(moved) >= 1) view.scrollTop += moved;
    };
    // The virtualiser adjusts its rows in the next frames.
    let frame = 0;
    const restoreLineFor = (frames: number) => {
      restoreLine();
      cancelAnimationFrame(frame);
      if (frames) frame = requestAnimationFrame(() => restoreLineFor(frames - 1));
    };
    onResize.current = () => restoreLineFor(SETTLING_FRAMES);
    view.addEventListener('scroll', findLineLater, { passive: true });
    return () => {
      clearTimeout(timer);
      cancelAnimationFrame(frame);
      onResize.current = undefined;
      view.removeEventListener('scroll', findLineLater);
    };
  }, [list, box]);
}
