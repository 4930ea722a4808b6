import { useEffect, useRef, useState, type RefObject } from 'react';

/** Time for the rows to be laid out. */
const SCROLL_WAIT_MS = 100;
const HIGHLIGHT_MS = 1800;
const ROW_OFFSET = 1 / 5;

/** Scrolls to a mail once its row exists and highlights it briefly. Returns the highlighted id. */
export function useFocusRow(list: RefObject<HTMLElement | null>, focus: number | null, rows: unknown) {
  const handled = useRef<number | null>(null);
  const [highlighted, setHighlighted] = useState<number | null>(null);
  useEffect(() => {
    if (focus === null) handled.current = null;
    if (focus === handled.current) return;
    const wait = setTimeout(() => {
      const box = list.current;
      const row = box?.querySelector<HTMLElement>(`[data-record="${focus}"]`);
      if (!box || !row) return;
      handled.current = focus;
      box.scrollTo?.({ top: row.offsetTop - box.clientHeight * ROW_OFFSET, behavior: 'smooth' });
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
