import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';

/** The row that the user looks at, by its place in the list, and how far below the upper edge it stands, in px. */
export interface KeptRow {
  index: string;
  top: number;
}

const ROW = '[data-company]';
const topIn = (box: HTMLElement, row: HTMLElement): number =>
  row.getBoundingClientRect().top - box.getBoundingClientRect().top;
const rowAt = (box: HTMLElement, index: string) =>
  box.querySelector<HTMLElement>(`${ROW}[data-index="${index}"]`);

function moveTo(box: HTMLElement, { index, top }: KeptRow): void {
  const row = rowAt(box, index);
  if (row) box.scrollTop += topIn(box, row) - top;
}

function isInSight(box: HTMLElement, row: HTMLElement): boolean {
  const top = topIn(box, row);
  return top < box.clientHeight && top + row.offsetHeight > 0;
}

/**
 * Rows change their height when a panel opens beside them or goes. The one last pressed then stays where it was, or the first in
 * sight once that one has been scrolled away.
 */
export function useKeptRow(
  scroller: RefObject<HTMLElement | null>,
  kept: { current: KeptRow | undefined },
  width: number,
  arrangement: string,
): void {
  const movedTo = useRef<number | undefined>(undefined);
  useLayoutEffect(() => {
    const box = scroller.current;
    if (!box || !kept.current) return;
    moveTo(box, kept.current);
    movedTo.current = box.scrollTop;
  }, [scroller, kept, width, arrangement]);

  useEffect(() => {
    const box = scroller.current;
    if (!box) return undefined;
    const keep = (row: HTMLElement | null | undefined) => {
      const index = row?.dataset['index'];
      if (row && index) kept.current = { index, top: topIn(box, row) };
    };
    const onPress = ({ target }: Event) => keep((target as Element).closest<HTMLElement>(ROW));
    const onRest = () => {
      // Not the user's scrolling: another arrangement may follow, and the row is still the one he looked at.
      if (box.scrollTop === movedTo.current) return;
      const row = kept.current && rowAt(box, kept.current.index);
      if (row && isInSight(box, row)) return keep(row);
      keep([...box.querySelectorAll<HTMLElement>(ROW)].find((each) => isInSight(box, each)));
    };
    box.addEventListener('click', onPress, true);
    // Not at each step of it: measuring would cost a long list its frames.
    box.addEventListener('scrollend', onRest);
    return () => {
      box.removeEventListener('click', onPress, true);
      box.removeEventListener('scrollend', onRest);
    };
  }, [scroller, kept]);
}
