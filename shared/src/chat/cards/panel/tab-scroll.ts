import { createContext, useCallback, useContext } from 'react';

/** Identifies the tab that the content belongs to. */
export const TabScrollKey = createContext('');
export const tabScrollKey = (chatId: number | string, tabKey: string): string => `${chatId}/${tabKey}`;

const savedPositions = new Map<string, number>();

/**
 * Returns a ref for the scrolling element of a tab. Restores its scroll position when the user returns to the
 * chat.
 */
export function useTabScroll(): (box: HTMLElement | null) => (() => void) | undefined {
  const place = useContext(TabScrollKey);
  return useCallback(
    (box) => {
      if (!box) return undefined;
      box.scrollTop = savedPositions.get(place) ?? 0;
      const keep = () => void savedPositions.set(place, box.scrollTop);
      box.addEventListener('scroll', keep, { passive: true });
      return () => box.removeEventListener('scroll', keep);
    },
    [place],
  );
}

/** For closed tabs: they start at the top when opened again. */
export const forgetScroll = (place: string): void => void savedPositions.delete(place);
