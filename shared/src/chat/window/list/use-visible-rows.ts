import type { VirtualItem, Virtualizer } from '@tanstack/react-virtual';
import { useEffect, type RefObject } from 'react';
import type { MessageId } from '@/conversation/types';
import type { VisibleRows } from './visible-rows';

const SHARE = 0.08;
const SETTLE_MS = 80;

/** A row counts with a part of itself in view, or when it fills half the view: long answers never show their part. */
export function isOnScreen(
  { start, size }: Pick<VirtualItem, 'start' | 'size'>,
  view: { top: number; height: number },
): boolean {
  const shown = Math.min(start + size, view.top + view.height) - Math.max(start, view.top);
  return shown > 0 && (shown >= SHARE * size || shown >= view.height / 2);
}

const isSame = (one: ReadonlySet<string>, other: ReadonlySet<string>): boolean =>
  one.size === other.size && [...one].every((id) => other.has(id));

/** Notes what has stood in view for a moment; rows that fly past do not count. */
export function useVisibleRows(
  store: VisibleRows,
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  ids: readonly MessageId[],
): void {
  useEffect(() => {
    const element = box.current;
    if (!element) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const note = () => {
      timer = undefined;
      const view = { top: element.scrollTop, height: element.clientHeight };
      const shown = new Set(
        list
          .getVirtualItems()
          .filter((row) => isOnScreen(row, view))
          .map(({ index }) => String(ids[index])),
      );
      if (!isSame(store.getState().ids, shown)) store.setState({ ids: shown });
    };
    const later = () => {
      timer ??= setTimeout(note, SETTLE_MS);
    };
    later();
    element.addEventListener('scroll', later, { passive: true });
    return () => {
      clearTimeout(timer);
      element.removeEventListener('scroll', later);
    };
  }, [store, list, box, ids]);
}
