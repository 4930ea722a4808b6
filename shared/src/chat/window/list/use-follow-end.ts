import type { Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { ChatMessage } from '../../types';

/**
 * Keeps the newest lines in view for a reader who is there. The virtualiser follows growing rows by itself; this
 * adds what it does not see: a smaller view, a taller composer, and what the user has just sent.
 */
export function useFollowEnd(
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  roomBelow: number,
  newest: ChatMessage | undefined,
): boolean {
  const [isAtEnd, setAtEnd] = useState(true);
  const stays = useRef(true);

  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    let height = view.clientHeight;
    const note = () => {
      stays.current = list.getDistanceFromEnd() <= AT_END;
      setAtEnd(stays.current);
    };
    const observer = new ResizeObserver(() => {
      if (view.clientHeight === height) return;
      height = view.clientHeight;
      if (stays.current) list.scrollToEnd();
    });
    view.addEventListener('scroll', note, { passive: true });
    observer.observe(view);
    return () => {
      view.removeEventListener('scroll', note);
      observer.disconnect();
    };
  }, [list, box]);

  useLayoutEffect(() => {
    if (stays.current) list.scrollToEnd();
  }, [list, roomBelow]);

  // Sent from wherever the user was reading.
  const sent = newest?.waiting ? newest.id : null;
  useLayoutEffect(() => {
    if (sent !== null) list.scrollToEnd();
  }, [list, sent]);
  return isAtEnd;
}
