import type { VirtualItem, Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef, useState, type RefObject } from 'react';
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

/**
 * Remembers the place of a reader who leaves while scrolled up. It is noted while they scroll: asked for as they leave, the
 * browser would first have to lay out the half of the next screen that stands by then.
 */
export function useKeepPlace(
  key: string,
  newest: MessageId | undefined,
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
): void {
  const left = useRef<{ offset: number; isAtEnd: boolean }>(undefined);
  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    const note = () => {
      const { scrollTop: offset, scrollHeight, clientHeight } = view;
      left.current = { offset, isAtEnd: scrollHeight - clientHeight - offset <= AT_END };
    };
    view.addEventListener('scroll', note, { passive: true });
    return () => view.removeEventListener('scroll', note);
  }, [box]);
  useLayoutEffect(
    () => () => {
      // Gone before anything moved: what was kept holds.
      if (!left.current) return;
      places.delete(key);
      const { offset, isAtEnd } = left.current;
      if (isAtEnd) return;
      places.set(key, { newest, offset, rows: list.takeSnapshot() });
      for (const oldest of places.keys()) if (places.size > MOST_PLACES) places.delete(oldest);
    },
    [key, newest, list],
  );
}
