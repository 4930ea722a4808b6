import { useCallback, useEffect, useRef, useState, type RefObject } from 'react';
import { firstBelow, scrollTo } from './places';

/** A heading above this line, in px below the upper edge, has been reached. */
const SPY_OFFSET = 72;
/** A chapter that was asked for stands a little above it. */
const CHAPTER_TOP = SPY_OFFSET - 8;
const FLASH_MS = 1200;
const MOST_FRAMES = 12;

/**
 * Follows which chapter of a text is being read, and goes to another one. Chapters are told by their place in the contents:
 * two may have the same name. Their boxes are read at each move, as pictures that come late push them down.
 * @param findBlocks gives the drawn heading of each chapter; another function is another text
 */
export function useContents(
  scroller: RefObject<HTMLElement | null>,
  findBlocks: () => readonly (HTMLElement | undefined)[],
) {
  const [active, setActive] = useState(-1);
  const frame = useRef(0);
  /** The chapter that was pressed stays marked until the reader moves on, also where the text ends before its place. */
  const pressed = useRef<{ chapter: number; scrollTop: number } | null>(null);

  const follow = useCallback(() => {
    const box = scroller.current;
    if (!box) return;
    if (pressed.current && Math.abs(box.scrollTop - pressed.current.scrollTop) <= 2)
      return setActive(pressed.current.chapter);
    pressed.current = null;
    const blocks = findBlocks();
    const places = blocks.flatMap((block, chapter) => (block ? [{ block, chapter }] : []));
    const line = box.getBoundingClientRect().top + SPY_OFFSET;
    const reached = firstBelow(
      places.map(({ block }) => block),
      line,
    );
    // At the top, and before the first heading, the reader is in the first chapter.
    const last = box.scrollTop > 0 ? Math.max(0, reached - 1) : 0;
    setActive(places[last]?.chapter ?? (blocks.length ? 0 : -1));
  }, [scroller, findBlocks]);

  /** Many moves in one frame are one. */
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
    // What comes into sight is laid out only then, and may be higher than it was taken for.
    let still = 0;
    const go = (frames: number) => {
      const before = box.scrollTop;
      scrollTo(box, block, CHAPTER_TOP);
      pressed.current = { chapter, scrollTop: box.scrollTop };
      still = Math.abs(box.scrollTop - before) < 1 ? still + 1 : 0;
      if (still < 2 && frames) requestAnimationFrame(() => go(frames - 1));
    };
    go(MOST_FRAMES);
    // The eye has lost its place, too.
    block.animate?.([{ background: 'color-mix(in srgb, var(--c-brand-1) 18%, transparent)' }, {}], FLASH_MS);
  };
  return { active, refreshActive, scrollToHeading };
}
