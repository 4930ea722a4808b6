import type { VirtualItem, Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useState, type RefObject } from 'react';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { MessageId } from '@/conversation/types';

interface Place {
  newest: MessageId | undefined;
  offset: number;
  /** Heights of the rows seen; without them the offset would name another line. */
  rows: VirtualItem[];
}
const MOST_PLACES = 20;
const places = new Map<string, Place>();

/** Whoever comes back to a chat goes on reading where they left it, unless something new has come meanwhile. */
export function useKeptPlace(key: string, newest: MessageId | undefined): Place | undefined {
  const [place] = useState(() => {
    const kept = places.get(key);
    return kept?.newest === newest ? kept : undefined;
  });
  return place;
}

/** Remembers the place of a reader who leaves while scrolled up. */
export function useKeepPlace(
  key: string,
  newest: MessageId | undefined,
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
): void {
  useLayoutEffect(() => {
    const view = box.current;
    return () => {
      if (!view) return;
      places.delete(key);
      const { scrollTop: offset, scrollHeight, clientHeight } = view;
      if (scrollHeight - clientHeight - offset <= AT_END) return;
      places.set(key, { newest, offset, rows: list.takeSnapshot() });
      for (const oldest of places.keys()) if (places.size > MOST_PLACES) places.delete(oldest);
    };
  }, [key, newest, list, box]);
}
