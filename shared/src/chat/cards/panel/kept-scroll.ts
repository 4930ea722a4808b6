import { createContext, useCallback, useContext } from 'react';

/** Names the tab that a content stands in. */
export const TabPlace = createContext('');
export const tabPlace = (chatId: number | string, tabKey: string): string => `${chatId}/${tabKey}`;

const kept = new Map<string, number>();

/** Belongs to the element that scrolls in a tab: whoever comes back to the chat goes on reading where he left. */
export function useKeptScroll(): (box: HTMLElement | null) => (() => void) | undefined {
  const place = useContext(TabPlace);
  return useCallback(
    (box) => {
      if (!box) return undefined;
      box.scrollTop = kept.get(place) ?? 0;
      const keep = () => void kept.set(place, box.scrollTop);
      box.addEventListener('scroll', keep, { passive: true });
      return () => box.removeEventListener('scroll', keep);
    },
    [place],
  );
}

/** A tab that was closed begins at its top when it is opened again. */
export const forgetScroll = (place: string): void => void kept.delete(place);
