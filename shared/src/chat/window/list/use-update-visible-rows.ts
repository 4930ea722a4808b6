import type { VirtualItem, Virtualizer } from '@tanstack/react-virtual';
import { useEffect, type RefObject } from 'react';
import type { MessageId } from '@/conversation/types';
import type { VisibleRows } from './visible-rows';

const MIN_VISIBLE_SHARE = 0.08;
const UPDATE_INTERVAL_MS = 80;

/**
 * A row is visible if a share of it is in view, or if it fills half the viewport; long answers never reach
 * the share.
 */
export function isOnScreen(
  { start, size }: Pick<VirtualItem, 'start' | 'size'>,
  view: { top: number; height: number },
): boolean {
  const visibleHeight = Math.min(start + size, view.top + view.height) - Math.max(start, view.top);
  return visibleHeight > 0 && (visibleHeight >= MIN_VISIBLE_SHARE * size || visibleHeight >= view.height / 2);
}

const isSame = (one: ReadonlySet<string>, other: ReadonlySet<string>): boolean =>
  one.size === other.size && [...one].every((id) => other.has(id));

/** Updates the visible rows while the user scrolls, at most once per interval. */
export function useUpdateVisibleRows(
  store: VisibleRows,
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  ids: readonly MessageId[],
): void {
  useEffect(() => {
    const element = box.current;
    if (!element) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const updateVisible = () => {
      timer = undefined;
      const view = { top: element.scrollTop, height: element.clientHeight };
      const visibleIds = new Set(
        list
          .getVirtualItems()
          .filter((row) => isOnScreen(row, view))
          .map(({ index }) => String(ids[index])),
      );
      if (!isSame(store.getState().ids, visibleIds)) store.setState({ ids: visibleIds });
    };
    const scheduleUpdate = () => {
      timer ??= setTimeout(updateVisible, UPDATE_INTERVAL_MS);
    };
    scheduleUpdate();
    element.addEventListener('scroll', scheduleUpdate, { passive: true });
    return () => {
      clearTimeout(timer);
      element.removeEventListener('scroll', scheduleUpdate);
    };
  }, [store, list, box, ids]);
}
