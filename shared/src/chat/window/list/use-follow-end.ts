import type { Virtualizer } from '@tanstack/react-virtual';
import { useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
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
  startsAtEnd: boolean,
): { isAtEnd: boolean; isFarAway: boolean } {
  const [isAtEnd, setAtEnd] = useState(startsAtEnd);
  const [isFarAway, setFarAway] = useState(false);
  const stays = useRef(startsAtEnd);

  useLayoutEffect(() => {
    const view = box.current;
    const note = () => {
      const distance = list.getDistanceFromEnd();
      stays.current = distance <= AT_END;
      setAtEnd(stays.current);
      setFarAway(distance > (view?.clientHeight ?? 0) / 2);
    };
    view?.addEventListener('scroll', note, { passive: true });
    return () => view?.removeEventListener('scroll', note);
  }, [list, box]);

  useOnLayout(box, () => {
    if (stays.current) list.scrollToEnd();
  });
  useLayoutEffect(() => {
    if (stays.current) list.scrollToEnd();
  }, [list, roomBelow]);

  // Sent from wherever the user was reading.
  const sent = newest?.waiting ? newest.id : null;
  useLayoutEffect(() => {
    if (sent !== null) list.scrollToEnd();
  }, [list, sent]);
  return { isAtEnd, isFarAway };
}
