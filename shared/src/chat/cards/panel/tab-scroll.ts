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
  const scrollKey = useContext(TabScrollKey);
  return useCallback(
    (box) => {
      if (!box) return undefined;
      box.scrollTop = savedPositions.get(scrollKey) ?? 0;
      const savePosition = () => void savedPositions.set(scrollKey, box.scrollTop);
      box.addEventListener('scroll', savePosition, { passive: true });
      return () => box.removeEventListener('scroll', savePosition);
    },
    [scrollKey],
  );
}

/** For closed tabs: they start at the top when opened again. */
export const forgetScroll = (scrollKey: string): void => void savedPositions.delete(scrollKey);
