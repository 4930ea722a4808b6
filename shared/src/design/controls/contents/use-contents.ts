import { useCallback, useEffect, useRef, useState, type RefObject } from 'react';
import { firstBelow, scrollTo } from './scroll-position';

/** A heading counts as reached above this line, in px below the upper edge. */
const SPY_OFFSET = 72;
/** A chapter selected in the contents is scrolled slightly above that line. */
const CHAPTER_TOP = SPY_OFFSET - 8;
const FLASH_MS = 1200;
const MAX_FRAMES = 12;

/**
 * Tracks the current chapter of a text and scrolls to others. Chapters are identified by index, as names may repeat.
 * Positions are measured on every scroll, because images that load late shift the text.
 * @param findBlocks returns the heading element of each chapter; must be stable while the text is the same
 */
export function useContents(
  scroller: RefObject<HTMLElement | null>,
  findBlocks: () => readonly (HTMLElement | undefined)[],
) {
  const [active, setActive] = useState(-1);
  const frame = useRef(0);
  /** A pressed chapter stays active until the user scrolls, also when the text is too short to scroll it to the top. */
  const pressed = useRef<{ chapter: number; scrollTop: number } | null>(null);

  const follow = useCallback(() => {
    const box = scroller.current;
    if (!box) return;
    if (pressed.current && Math.abs(box.scrollTop - pressed.current.scrollTop) <= 2)
      return setActive(pressed.current.chapter);
    pressed.current = null;
    const blocks = findBlocks();
    const chapters = blocks.flatMap((block, chapter) => (block ? [{ block, chapter }] : []));
    const line = box.getBoundingClientRect().top + SPY_OFFSET;
    const reached = firstBelow(
      chapters.map(({ block }) => block),
      line,
    );
    // The first chapter is active at the top and before the first heading.
    const last = box.scrollTop > 0 ? Math.max(0, reached - 1) : 0;
    setActive(chapters[last]?.chapter ?? (blocks.length ? 0 : -1));
  }, [scroller, findBlocks]);

  /** Runs at most once per frame. */
  const refreshActive = useCallback(() => {
    cancelAnimationFrame(frame.current);
    frame.current = requestAnimationFrame(follow);
  }, [follow]);

  useEffect(() => {
    const box = scroller.current;
    refreshActive();
    box?.addEventListener('scroll', refreshActive, { passive: true });
    return () => {
      cancelAnimationFrame(frame.current);
      box?.removeEventListener('scroll', refreshActive);
    };
  }, [scroller, refreshActive]);

  const scrollToHeading = (chapter: number) => {
    const [box, block] = [scroller.current, findBlocks()[chapter]];
    if (!box || !block) return;
    setActive(chapter);
    // Content is laid out only when it becomes visible and may then change its height, so the scroll is repeated.
    let stableFrames = 0;
    const go = (frames: number) => {
      const before = box.scrollTop;
      scrollTo(box, block, CHAPTER_TOP);
      pressed.current = { chapter, scrollTop: box.scrollTop };
      stableFrames = Math.abs(box.scrollTop - before) < 1 ? stableFrames + 1 : 0;
      if (stableFrames < 2 && frames) requestAnimationFrame(() => go(frames - 1));
    };
    go(MAX_FRAMES);
    // Highlights the heading, as the jump makes it hard to find.
    block.animate?.([{ background: 'color-mix(in srgb, var(--c-brand-1) 18%, transparent)' }, {}], FLASH_MS);
  };
  return { active, refreshActive, scrollToHeading };
}
