import { useCallback, useEffect, useLayoutEffect, useRef, useState, type RefObject } from 'react';
import type { ReportHeading } from './headings';
import { pairHeadings } from './pair-headings';
import { firstBelow, keepPlace, returnToPlace, scrollTo } from './reading-place';

/** A heading above this line, in px below the upper edge, has been reached. */
const FILE_REPORT_TOC_SPY_OFFSET = 72;
/** A chapter that was asked for stands a little above it. */
const CHAPTER_TOP = FILE_REPORT_TOC_SPY_OFFSET - 8;
const FLASH_MS = 1200;
const MOST_FRAMES = 12;

interface Reading {
  scroller: RefObject<HTMLElement | null>;
  headings: readonly ReportHeading[];
  /** Names the report: its place is kept under this name. */
  contentKey: string;
}

/** Follows which chapter is being read, and goes to another one. Chapters are told by their place in the contents. */
export function useFileReportToc({ scroller, headings, contentKey }: Reading) {
  const [active, setActive] = useState(-1);
  const frame = useRef(0);
  /** The chapter that was pressed stays marked until the reader moves on, also where the text ends before its place. */
  const pressed = useRef<{ chapter: number; scrollTop: number } | null>(null);

  const findBlocks = useCallback((): (HTMLElement | undefined)[] => {
    const drawn = [...(scroller.current?.querySelectorAll<HTMLElement>('h1,h2,h3,h4,h5,h6') ?? [])];
    const shown = drawn.map(({ tagName, textContent }) => ({ level: Number(tagName[1]), text: textContent }));
    return pairHeadings(headings, shown).map((at) => drawn[at]);
  }, [scroller, headings]);

  const follow = useCallback(() => {
    const box = scroller.current;
    if (!box) return;
    keepPlace(contentKey, box);
    if (pressed.current && Math.abs(box.scrollTop - pressed.current.scrollTop) <= 2)
      return setActive(pressed.current.chapter);
    pressed.current = null;
    const blocks = findBlocks();
    const places = blocks.flatMap((block, chapter) => (block ? [{ block, chapter }] : []));
    const line = box.getBoundingClientRect().top + FILE_REPORT_TOC_SPY_OFFSET;
    const reached = firstBelow(
      places.map(({ block }) => block),
      line,
    );
    // Before the first heading the report is in its first chapter.
    setActive(places[Math.max(0, reached - 1)]?.chapter ?? (headings.length ? 0 : -1));
  }, [scroller, headings, contentKey, findBlocks]);

  /** Many moves in one frame are one. */
  const refresh = useCallback(() => {
    cancelAnimationFrame(frame.current);
    frame.current = requestAnimationFrame(follow);
  }, [follow]);

  useLayoutEffect(() => {
    if (scroller.current) returnToPlace(contentKey, scroller.current);
  }, [scroller, contentKey]);
  useEffect(() => {
    const box = scroller.current;
    refresh();
    box?.addEventListener('scroll', refresh, { passive: true });
    return () => {
      cancelAnimationFrame(frame.current);
      box?.removeEventListener('scroll', refresh);
    };
  }, [scroller, refresh]);

  const goTo = (chapter: number) => {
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
  return { active, refresh, goTo };
}
