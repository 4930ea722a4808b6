import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';
import type { AnchorRow, Place } from '../use-pages';

const ROW = '[data-company]';
const topIn = (box: HTMLElement, row: HTMLElement): number =>
  row.getBoundingClientRect().top - box.getBoundingClientRect().top;
const findRow = (box: HTMLElement, { index }: AnchorRow) =>
  box.querySelector<HTMLElement>(`${ROW}[data-index="${index}"]`);

function restore(box: HTMLElement, anchorRow: AnchorRow): void {
  const row = findRow(box, anchorRow);
  if (row) box.scrollTop += topIn(box, row) - anchorRow.top;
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
  place: RefObject<Place>,
  width: number,
  rowLayoutKey: string,
): void {
  const restoredTop = useRef<number | undefined>(undefined);
  useLayoutEffect(() => {
    const box = scroller.current;
    const { anchorRow } = place.current;
    if (!box || !anchorRow) return;
    restore(box, anchorRow);
    restoredTop.current = box.scrollTop;
  }, [scroller, place, width, rowLayoutKey]);

  useEffect(() => {
    const box = scroller.current;
    if (!box) return undefined;
    const setAnchor = (row: HTMLElement | null | undefined) => {
      if (!row) return;
      const anchorRow = { index: Number(row.dataset['index']), top: topIn(box, row) };
      place.current = { ...place.current, anchorRow };
    };
    const onPress = ({ target }: Event) => setAnchor((target as Element).closest<HTMLElement>(ROW));
    const onScrollEnd = () => {
      // Ignores the scrolling caused by this hook: the layout may change again, and the anchor stays the same.
      if (box.scrollTop === restoredTop.current) return;
      const { anchorRow } = place.current;
      const row = anchorRow && findRow(box, anchorRow);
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
  }, [scroller, place]);
}
