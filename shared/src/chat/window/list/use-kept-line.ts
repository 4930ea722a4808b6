import type { Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';

const REST_MS = 100;
const SETTLING_FRAMES = 3;
/** Shares of the view's height; one may lie between two messages or paragraphs. */
const EYE_LEVELS = [0.33, 0.4, 0.5];

/**
 * The panel opens beside the chat, the window changes its width: all text breaks anew. The line that a reader further
 * up has before him stays where it is.
 */
export function useKeptLine(
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
): void {
  const holdLine = useRef<() => void>(undefined);
  useOnLayout(box, () => holdLine.current?.());
  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    let line: { element: Element; top: number } | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const topOf = (element: Element) =>
      element.getBoundingClientRect().top - view.getBoundingClientRect().top;
    const note = () => {
      const { left, top, width, height } = view.getBoundingClientRect();
      // The smallest: in something that holds many lines, those in view would move below its top.
      const [element] = EYE_LEVELS.flatMap((level) =>
        document.elementsFromPoint(left + width / 2, top + height * level),
      )
        .filter((candidate) => view.contains(candidate) && candidate.closest('article'))
        .toSorted((one, other) => one.getBoundingClientRect().height - other.getBoundingClientRect().height);
      line = element && list.getDistanceFromEnd() > AT_END ? { element, top: topOf(element) } : null;
    };
    const noteAtRest = () => {
      clearTimeout(timer);
      timer = setTimeout(note, REST_MS);
    };
    const hold = () => {
      const moved = line?.element.isConnected ? topOf(line.element) - line.top : 0;
      if (Math.abs(moved) >= 1) view.scrollTop += moved;
    };
    // The list moves its rows a moment later, and the view with them.
    let frame = 0;
    const holdFor = (frames: number) => {
      hold();
      cancelAnimationFrame(frame);
      if (frames) frame = requestAnimationFrame(() => holdFor(frames - 1));
    };
    holdLine.current = () => holdFor(SETTLING_FRAMES);
    view.addEventListener('scroll', noteAtRest, { passive: true });
    return () => {
      clearTimeout(timer);
      cancelAnimationFrame(frame);
      holdLine.current = undefined;
      view.removeEventListener('scroll', noteAtRest);
    };
  }, [list, box]);
}
