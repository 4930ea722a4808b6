import { useCallback, useEffect, useLayoutEffect, type RefObject } from 'react';
import { useContents } from '@/design/controls/contents';
import type { ReportHeading } from './headings';
import { pairHeadings } from './pair-headings';
import { saveScrollPosition, restoreScrollPosition } from './scroll-position';

interface ReaderContent {
  scroller: RefObject<HTMLElement | null>;
  headings: readonly ReportHeading[];
  /** Identifies the report; its scroll position is stored under this key. */
  contentKey: string;
}

/** Tracks the current heading of a report and restores the scroll position when it is opened again. */
export function useFileReportToc({ scroller, headings, contentKey }: ReaderContent) {
  const findHeadingElements = useCallback((): (HTMLElement | undefined)[] => {
    const elements = [...(scroller.current?.querySelectorAll<HTMLElement>('h1,h2,h3,h4,h5,h6') ?? [])];
    const renderedHeadings = elements.map(({ tagName, textContent }) => ({
      level: Number(tagName[1]),
      text: textContent,
    }));
    return pairHeadings(headings, renderedHeadings).map((index) => elements[index]);
  }, [scroller, headings]);

  useLayoutEffect(() => {
    if (scroller.current) restoreScrollPosition(contentKey, scroller.current);
  }, [scroller, contentKey]);
  useEffect(() => {
    const box = scroller.current;
    if (!box) return;
    let frame = 0;
    const save = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => saveScrollPosition(contentKey, box));
    };
    box.addEventListener('scroll', save, { passive: true });
    return () => {
      cancelAnimationFrame(frame);
      box.removeEventListener('scroll', save);
    };
  }, [scroller, contentKey]);
  return useContents(scroller, findHeadingElements);
}
