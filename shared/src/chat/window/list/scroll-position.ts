import type { VirtualItem, Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { MessageId } from '@/conversation/types';

interface SavedPosition {
  newest: MessageId | undefined;
  offset: number;
  /** Heights of the measured rows; without them the offset would be at another line. */
  rows: VirtualItem[];
}
const MAX_POSITIONS = 20;
const savedPositions = new Map<string, SavedPosition>();

/** Returns the saved scroll position of a chat, unless it has new messages. */
export function useSavedScrollPosition(
  key: string,
  newest: MessageId | undefined,
): SavedPosition | undefined {
  const [savedPosition] = useState(() => {
    const saved = savedPositions.get(key);
    return saved?.newest === newest ? saved : undefined;
  });
  return savedPosition;
}

/**
 * Saves the scroll position when the list is unmounted, unless it is at the end. It is recorded while
 * scrolling, because reading it on unmount would force a layout of the next, half-rendered screen.
 */
export function useSaveScrollPosition(
  key: string,
  newest: MessageId | undefined,
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
): void {
  const lastPosition = useRef<{ offset: number; isAtEnd: boolean }>(undefined);
  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    const recordPosition = () => {
      const { scrollTop: offset, scrollHeight, clientHeight } = view;
      lastPosition.current = { offset, isAtEnd: scrollHeight - clientHeight - offset <= AT_END };
    };
    view.addEventListener('scroll', recordPosition, { passive: true });
    return () => view.removeEventListener('scroll', recordPosition);
  }, [box]);
  useLayoutEffect(
    () => () => {
      // Nothing has been scrolled, so the saved position is still valid.
      if (!lastPosition.current) return;
      savedPositions.delete(key);
      const { offset, isAtEnd } = lastPosition.current;
      if (isAtEnd) return;
      savedPositions.set(key, { newest, offset, rows: list.takeSnapshot() });
      for (const oldest of savedPositions.keys())
        if (savedPositions.size > MAX_POSITIONS) savedPositions.delete(oldest);
    },
    [key, newest, list],
  );
}
