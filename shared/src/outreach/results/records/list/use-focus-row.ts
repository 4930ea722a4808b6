import { useEffect, useRef, useState, type RefObject } from 'react';

/** The rows must have been laid out. */
const SCROLL_WAIT_MS = 100;
const HIGHLIGHT_MS = 1800;
const PLACE = 1 / 5;

/** Brings a mail into view once it is among the rows, and marks it for a moment. Gives the one that is marked. */
export function useFocusRow(list: RefObject<HTMLElement | null>, focus: number | null, rows: unknown) {
  const reached = useRef<number | null>(null);
  const [highlighted, setHighlighted] = useState<number | null>(null);
  useEffect(() => {
    if (focus === null) reached.current = null;
    if (focus === reached.current) return;
    const wait = setTimeout(() => {
      const box = list.current;
      const row = box?.querySelector<HTMLElement>(`[data-record="${focus}"]`);
      if (!box || !row) return;
      reached.current = focus;
      box.scrollTo?.({ top: row.offsetTop - box.clientHeight * PLACE, behavior: 'smooth' });
      setHighlighted(focus);
    }, SCROLL_WAIT_MS);
    return () => clearTimeout(wait);
  }, [list, focus, rows]);
  useEffect(() => {
    if (highlighted === null) return;
    const wait = setTimeout(() => setHighlighted(null), HIGHLIGHT_MS);
    return () => clearTimeout(wait);
  }, [highlighted]);
  return highlighted;
}
