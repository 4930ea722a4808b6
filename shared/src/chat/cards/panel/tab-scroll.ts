import { createContext, useCallback, useContext } from 'react';

/** The `tabScrollKey` of the tab that the content belongs to. */
export const TabScrollContext = createContext('');
export const tabScrollKey = (chatId: number, tabKey: string): string => `${chatId}/${tabKey}`;

const savedPositions = new Map<string, number>();

/**
 * Scrolls to a saved position. Content that is rendered in steps is too short at first, so the position is applied
 * again while it grows, until something else scrolls.
 */
function restorePosition(box: HTMLElement, scrollKey: string): () => void {
  const position = savedPositions.get(scrollKey) ?? 0;
  box.scrollTop = position;
  /** Where this function has scrolled to; undefined once something else has scrolled. */
  let ownPosition: number | undefined = box.scrollTop;
  const isReached = () => box.scrollTop >= Math.floor(position);
  const growth = isReached()
    ? undefined
    : new ResizeObserver(() => {
        if (box.scrollTop !== ownPosition) return growth?.disconnect();
        box.scrollTop = position;
        ownPosition = box.scrollTop;
        if (isReached()) growth?.disconnect();
      });
  for (const part of box.children) growth?.observe(part);
  const savePosition = () => {
    if (box.scrollTop === ownPosition) return;
    ownPosition = undefined;
    growth?.disconnect();
    savedPositions.set(scrollKey, box.scrollTop);
  };
  box.addEventListener('scroll', savePosition, { passive: true });
  return () => {
    growth?.disconnect();
    box.removeEventListener('scroll', savePosition);
  };
}

/** Returns a ref for the scrolling element of a tab, which restores its scroll position when the tab is shown again. */
export function useTabScroll(): (box: HTMLElement | null) => (() => void) | undefined {
  const scrollKey = useContext(TabScrollContext);
  return useCallback((box) => (box ? restorePosition(box, scrollKey) : undefined), [scrollKey]);
}

/** For closed tabs: they start at the top when opened again. */
export const forgetScroll = (scrollKey: string): void => void savedPositions.delete(scrollKey);
