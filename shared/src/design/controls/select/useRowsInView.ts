import { useEffect, useState, type RefObject } from 'react';
import { DROPDOWN_ITEM_HEIGHT, DROPDOWN_MAX_HEIGHT } from '../dropdown';

/** Rows kept beyond both edges, so that scrolling seldom draws anything. */
const MARGIN = 20;
const IN_VIEW = Math.ceil(DROPDOWN_MAX_HEIGHT / DROPDOWN_ITEM_HEIGHT);

/** The rows of a list of equally high ones that are in view or near it: the first and the one after the last. */
export function useRowsInView(list: RefObject<HTMLElement | null>, count: number): [number, number] {
  const [middle, setMiddle] = useState(0);
  useEffect(() => {
    const element = list.current;
    if (!element) return;
    const read = () =>
      setMiddle(Math.floor(element.scrollTop / DROPDOWN_ITEM_HEIGHT / (MARGIN / 2)) * (MARGIN / 2));
    read();
    element.addEventListener('scroll', read, { passive: true });
    return () => element.removeEventListener('scroll', read);
  }, [list]);
  const first = Math.max(0, Math.min(middle, count - IN_VIEW) - MARGIN);
  return [first, Math.min(count, middle + IN_VIEW + MARGIN)];
}
