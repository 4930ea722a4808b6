import type { VirtualItem, Virtualizer } from '@tanstack/react-virtual';
import { useEffect, type RefObject } from 'react';
import { createStore, type StoreApi } from 'zustand/vanilla';
import type { ChatMessage } from '../../types';

const SHARE = 0.08;
const SETTLE_MS = 80;

/** Ids, as text, of the messages on screen; outside React, so that scrolling redraws the outline alone. */
export type VisibleRows = StoreApi<{ ids: ReadonlySet<string> }>;
export const createVisibleRows = (): VisibleRows => createStore(() => ({ ids: new Set<string>() }));

interface View {
  top: number;
  height: number;
}
/** A row counts with a twelfth of itself in view, or when it fills half the view: long answers never show a twelfth. */
export function isOnScreen(row: Pick<VirtualItem, 'start' | 'size'>, view: View): boolean {
  const shown = Math.min(row.start + row.size, view.top + view.height) - Math.max(row.start, view.top);
  return shown > 0 && (shown >= SHARE * row.size || shown >= view.height / 2);
}

const isSame = (one: ReadonlySet<string>, other: ReadonlySet<string>): boolean =>
  one.size === other.size && [...one].every((id) => other.has(id));

/** Notes what has stood in view for a moment; rows that fly past do not count. */
export function useVisibleRows(
  store: VisibleRows,
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  rows: VirtualItem[],
  messages: RefObject<readonly ChatMessage[]>,
): void {
  useEffect(() => {
    const element = box.current;
    if (!element) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const note = () => {
      timer = undefined;
      const view = { top: element.scrollTop, height: element.clientHeight };
      const ids = new Set(
        list
          .getVirtualItems()
          .filter((row) => isOnScreen(row, view))
          .map(({ index }) => String(messages.current[index]?.id)),
      );
      if (!isSame(store.getState().ids, ids)) store.setState({ ids });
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
  }, [store, list, box, messages, rows.length]);
}
