import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';

/** The anchor row: its index, and its distance from the top edge in px. */
export interface AnchorRow {
  index: string;
  top: number;
}

const ROW = '[data-company]';
const topIn = (box: HTMLElement, row: HTMLElement): number =>
  row.getBoundingClientRect().top - box.getBoundingClientRect().top;
const rowAt = (box: HTMLElement, index: string) =>
  box.querySelector<HTMLElement>(`${ROW}[data-index="${index}"]`);

function moveTo(box: HTMLElement, { index, top }: AnchorRow): void {
  const row = rowAt(box, index);
  if (row) box.scrollTop += topIn(box, row) - top;
}

function isVisible(box: HTMLElement, row: HTMLElement): boolean {
  const top = topIn(box, row);
  return top < box.clientHeight && top + row.offsetHeight > 0;
}

/**
 * Keeps a row in place when the heights of rows change, for example when a panel opens: the last pressed one, or the
 * first visible one after scrolling away from it.
 */
export function useAnchorRow(
  scroller: RefObject<HTMLElement | null>,
  anchor: { current: AnchorRow | undefined },
  width: number,
  rowLayoutKey: string,
): void {
  const restoredTop = useRef<number | undefined>(undefined);
  useLayoutEffect(() => {
    const box = scroller.current;
    if (!box || !anchor.current) return;
    moveTo(box, anchor.current);
    restoredTop.current = box.scrollTop;
  }, [scroller, anchor, width, rowLayoutKey]);

  useEffect(() => {
    const box = scroller.current;
    if (!box) return undefined;
    const setAnchor = (row: HTMLElement | null | undefined) => {
      const index = row?.dataset['index'];
      if (row && index) anchor.current = { index, top: topIn(box, row) };
    };
    const onPress = ({ target }: Event) => setAnchor((target as Element).closest<HTMLElement>(ROW));
    const onScrollEnd = () => {
      // Ignores the scrolling caused by this hook: the layout may change again, and the anchor stays the same.
      if (box.scrollTop === restoredTop.current) return;
      const row = anchor.current && rowAt(box, anchor.current.index);
      if (row && isVisible(box, row)) return setAnchor(row);
      setAnchor([...box.querySelectorAll<HTMLElement>(ROW)].find((each) => isVisible(box, each)));
    };
    box.addEventListener('click', onPress, true);
    // Only at the end, because measuring on every scroll event would drop frames in long lists.
    box.addEventListener('scrollend', onScrollEnd);
    return () => {
      box.removeEventListener('click', onPress, true);
      box.removeEventListener('scrollend', onScrollEnd);
    };
  }, [scroller, anchor]);
}
