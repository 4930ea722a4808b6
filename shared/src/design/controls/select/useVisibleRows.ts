import { useEffect, useState, type RefObject } from 'react';
import { DROPDOWN_ITEM_HEIGHT, DROPDOWN_MAX_HEIGHT } from '../dropdown';

/** Rows rendered beyond both edges. */
const OVERSCAN = 20;
const VISIBLE_ROWS = Math.ceil(DROPDOWN_MAX_HEIGHT / DROPDOWN_ITEM_HEIGHT);

/** The range of rows to render in a list of equally high rows: the first and the one after the last. */
export function useVisibleRows(list: RefObject<HTMLElement | null>, count: number): [number, number] {
  const [top, setTop] = useState(0);
  useEffect(() => {
    const element = list.current;
    if (!element) return;
    const read = () =>
      setTop(Math.floor(element.scrollTop / DROPDOWN_ITEM_HEIGHT / (OVERSCAN / 2)) * (OVERSCAN / 2));
    read();
    element.addEventListener('scroll', read, { passive: true });
    return () => element.removeEventListener('scroll', read);
  }, [list]);
  const first = Math.max(0, Math.min(top, count - VISIBLE_ROWS) - OVERSCAN);
  return [first, Math.min(count, top + VISIBLE_ROWS + OVERSCAN)];
}
