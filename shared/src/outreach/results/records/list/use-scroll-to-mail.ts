import { useEffect, useRef, useState, type RefObject } from 'react';

/** Time for the rows to be laid out. */
const SCROLL_WAIT_MS = 100;
const HIGHLIGHT_MS = 1800;
const ROW_OFFSET = 1 / 5;

/**
 * Scrolls to a mail and highlights it briefly. If its row does not exist yet, tries again when `rows` changes. Returns
 * the highlighted id.
 */
export function useScrollToMail(list: RefObject<HTMLElement | null>, target: number | null, rows: unknown) {
  const reached = useRef<number | null>(null);
  const [highlighted, setHighlighted] = useState<number | null>(null);
  useEffect(() => {
    if (target === null) {
      reached.current = null;
      return;
    }
    if (target === reached.current) return;
    const wait = setTimeout(() => {
      const box = list.current;
      const row = box?.querySelector<HTMLElement>(`[data-record="${target}"]`);
      if (!box || !row) return;
      reached.current = target;
      box.scrollTo?.({ top: row.offsetTop - box.clientHeight * ROW_OFFSET, behavior: 'smooth' });
      setHighlighted(target);
    }, SCROLL_WAIT_MS);
    return () => clearTimeout(wait);
  }, [list, target, rows]);
  useEffect(() => {
    if (highlighted === null) return;
    const wait = setTimeout(() => setHighlighted(null), HIGHLIGHT_MS);
    return () => clearTimeout(wait);
  }, [highlighted]);
  return highlighted;
}
