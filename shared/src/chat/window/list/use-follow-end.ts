import type { Virtualizer } from '@tanstack/react-virtual';
import { useCallback, useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { ChatMessage } from '@/conversation/types';
import { useHand } from './use-hand';

/**
 * Keeps the newest lines in view for a reader who is there, until they scroll up. The virtualiser follows growing rows
 * by itself; this adds what it does not see: a smaller view, a taller composer, what the user has just sent, and much
 * text at once, after which its own place is no longer the end.
 */
export function useFollowEnd(
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  roomBelow: number,
  newest: ChatMessage | undefined,
  startsAtEnd: boolean,
): { isFarAway: boolean; leaveEnd: () => void } {
  const [isFarAway, setFarAway] = useState(false);
  const stays = useRef(startsAtEnd);
  const content = useRef<HTMLElement>(null);
  const isByHand = useHand();
  const noteFarAway = useCallback(() => {
    const height = box.current?.clientHeight ?? 0;
    setFarAway(!stays.current && list.getDistanceFromEnd() > height / 2);
  }, [list, box]);

  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    content.current = view.firstElementChild as HTMLElement | null;
    let top = view.scrollTop;
    const note = () => {
      const distance = list.getDistanceFromEnd();
      const goesUp = view.scrollTop < top;
      top = view.scrollTop;
      if (distance <= AT_END) stays.current = true;
      else if (goesUp && isByHand()) stays.current = false;
      // Text that is replaced may be lower for a moment, and the view goes up with it.
      else if (goesUp && stays.current) list.scrollToEnd();
      noteFarAway();
    };
    view.addEventListener('scroll', note, { passive: true });
    return () => view.removeEventListener('scroll', note);
  }, [list, box, isByHand, noteFarAway]);

  useOnLayout(box, () => {
    if (stays.current) list.scrollToEnd();
  });
  useOnLayout(content, () => {
    if (stays.current && list.getDistanceFromEnd() > AT_END) list.scrollToEnd();
    // An answer that grows takes the end away from whoever reads further up.
    noteFarAway();
  });
  useLayoutEffect(() => {
    if (stays.current) list.scrollToEnd();
  }, [list, roomBelow]);

  // Sent from wherever the user was reading.
  const sent = newest?.waiting ? newest.id : null;
  useLayoutEffect(() => {
    if (sent !== null) list.scrollToEnd();
  }, [list, sent]);
  const leaveEnd = useCallback(() => {
    stays.current = false;
  }, []);
  return { isFarAway, leaveEnd };
}
