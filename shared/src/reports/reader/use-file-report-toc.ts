import { useCallback, useEffect, useLayoutEffect, type RefObject } from 'react';
import { useContents } from '@/design/controls/contents';
import type { ReportHeading } from './headings';
import { pairHeadings } from './pair-headings';
import { keepPlace, returnToPlace } from './reading-place';

interface Reading {
  scroller: RefObject<HTMLElement | null>;
  headings: readonly ReportHeading[];
  /** Names the report: its place is kept under this name. */
  contentKey: string;
}

/** The contents of a report; whoever opens it again goes on where they left. */
export function useFileReportToc({ scroller, headings, contentKey }: Reading) {
  const findBlocks = useCallback((): (HTMLElement | undefined)[] => {
    const drawn = [...(scroller.current?.querySelectorAll<HTMLElement>('h1,h2,h3,h4,h5,h6') ?? [])];
    const shown = drawn.map(({ tagName, textContent }) => ({ level: Number(tagName[1]), text: textContent }));
    return pairHeadings(headings, shown).map((at) => drawn[at]);
  }, [scroller, headings]);

  useLayoutEffect(() => {
    if (scroller.current) returnToPlace(contentKey, scroller.current);
  }, [scroller, contentKey]);
  useEffect(() => {
    const box = scroller.current;
    if (!box) return;
    let frame = 0;
    const keep = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => keepPlace(contentKey, box));
    };
    box.addEventListener('scroll', keep, { passive: true });
    return () => {
      cancelAnimationFrame(frame);
      box.removeEventListener('scroll', keep);
    };
  }, [scroller, contentKey]);
  return useContents(scroller, findBlocks);
}
