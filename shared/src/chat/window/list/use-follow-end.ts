import type { Virtualizer } from '@tanstack/react-virtual';
import { useCallback, useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { ChatMessage } from '@/conversation/types';
import { useHand } from './use-hand';

interface FollowedList {
  /** Free room under the last message, in px. */
  roomBelow: number;
  newest: ChatMessage | undefined;
  startsAtEnd: boolean;
  /** The reader is marking text: it must not slide away. */
  isMarking: boolean;
}

/**
 * Keeps the newest lines in view for a reader who is there, until they scroll up. The virtualiser follows growing rows
 * by itself; this adds what it does not see: a smaller view, a taller composer, what the user has just sent, and much
 * text at once, after which its own place is no longer the end.
 */
export function useFollowEnd(
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  { roomBelow, newest, startsAtEnd, isMarking }: FollowedList,
): { isFarAway: boolean; leaveEnd: () => void } {
  const [isFarAway, setFarAway] = useState(false);
  const stays = useRef(startsAtEnd);
  const content = useRef<HTMLElement>(null);
  const isByHand = useHand();
  const noteFarAway = useCallback(() => {
    const height = box.current?.clientHeight ?? 0;
    setFarAway(!stays.current && list.getDistanceFromEnd() > height / 2);
  }, [list, box]);

  const isHeld = useRef(false);
  const goToEnd = useCallback(() => {
    if (stays.current && !isHeld.current) list.scrollToEnd();
  }, [list]);
  useLayoutEffect(() => {
    const wasHeld = isHeld.current;
    isHeld.current = isMarking;
    if (!wasHeld || isMarking) return;
    // What was marked stays in view; after a mere press the newest lines come again.
    if (getSelection()?.isCollapsed === false) stays.current = list.getDistanceFromEnd() <= AT_END;
    goToEnd();
    noteFarAway();
  }, [isMarking, list, goToEnd, noteFarAway]);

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
      else if (goesUp) goToEnd();
      noteFarAway();
    };
    view.addEventListener('scroll', note, { passive: true });
    return () => view.removeEventListener('scroll', note);
  }, [list, box, isByHand, goToEnd, noteFarAway]);

  useOnLayout(box, goToEnd);
  useOnLayout(content, () => {
    if (list.getDistanceFromEnd() > AT_END) goToEnd();
    // An answer that grows takes the end away from whoever reads further up.
    noteFarAway();
  });
  useLayoutEffect(goToEnd, [goToEnd, roomBelow]);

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
