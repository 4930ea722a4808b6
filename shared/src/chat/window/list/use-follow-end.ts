import type { Virtualizer } from '@tanstack/react-virtual';
import { useCallback, useEffectEvent, useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { INVERTED_CHAT_LIST_BOTTOM_THRESHOLD_PX as AT_END } from '@/design/values/chat-layout';
import type { ChatMessage } from '@/conversation/types';
import { useIsUserScrolling } from './use-is-user-scrolling';

/** For this long after a change of the content, the viewport may move because of it. */
const SETTLED_MS = 1000;

interface FollowedList {
  /** Free space below the last message, in px. */
  roomBelow: number;
  newest: ChatMessage | undefined;
  startsAtEnd: boolean;
  /** The user is selecting text, which must not move. */
  isSelectingText: boolean;
}

/**
 * Keeps the newest lines visible while the user is at the end, until they scroll up. The virtualiser follows
 * growing rows itself; this handles what it misses: a smaller viewport, a taller composer, a message just
 * sent, and large additions that move the end out of its threshold.
 */
export function useFollowEnd(
  list: Virtualizer<HTMLDivElement, Element>,
  box: RefObject<HTMLDivElement | null>,
  { roomBelow, newest, startsAtEnd, isSelectingText }: FollowedList,
): { isFarAway: boolean; stopFollowing: () => void } {
  const [isFarAway, setFarAway] = useState(false);
  const isFollowing = useRef(startsAtEnd);
  const followEnd = () => {
    if (isFollowing.current && !isSelectingText) list.scrollToEnd();
  };
  const updateFarAway = () => {
    const height = box.current?.clientHeight ?? 0;
    setFarAway(!isFollowing.current && list.getDistanceFromEnd() > height / 2);
  };

  const isUserScrolling = useIsUserScrolling();
  const changedAt = useRef(-Infinity);
  const handleScroll = useEffectEvent((goesUp: boolean) => {
    if (list.getDistanceFromEnd() <= AT_END) isFollowing.current = true;
    else if (goesUp) {
      // Soon after a change, shortened text may have moved the viewport. Later it was the user, or the browser going to
      // a text found in the page.
      const isSettled = performance.now() - changedAt.current > SETTLED_MS;
      if (isUserScrolling() || isSettled) isFollowing.current = false;
      followEnd();
    }
    updateFarAway();
  });
  const content = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const view = box.current;
    if (!view) return;
    content.current = view.firstElementChild as HTMLElement | null;
    let top = view.scrollTop;
    const onScroll = () => {
      const goesUp = view.scrollTop < top;
      top = view.scrollTop;
      handleScroll(goesUp);
    };
    view.addEventListener('scroll', onScroll, { passive: true });
    return () => view.removeEventListener('scroll', onScroll);
  }, [box]);

  useOnLayout(box, followEnd);
  useOnLayout(content, () => {
    changedAt.current = performance.now();
    if (list.getDistanceFromEnd() > AT_END) followEnd();
    // A growing answer increases the distance for users who read further up.
    updateFarAway();
  });
  useLayoutEffect(() => {
    changedAt.current = performance.now();
  }, [newest, roomBelow]);
  const handleRoomChange = useEffectEvent(followEnd);
  useLayoutEffect(() => handleRoomChange(), [roomBelow]);

  const handleSelectionEnd = useEffectEvent(() => {
    // Selected text stays in place; after a plain click the list follows again.
    if (getSelection()?.isCollapsed === false) isFollowing.current = list.getDistanceFromEnd() <= AT_END;
    followEnd();
    updateFarAway();
  });
  useLayoutEffect(() => {
    if (!isSelectingText) handleSelectionEnd();
  }, [isSelectingText]);

  // Scrolls to a message that was just sent, from any position.
  const sentMessageId = newest?.waiting ? newest.id : null;
  useLayoutEffect(() => {
    if (sentMessageId !== null) list.scrollToEnd();
  }, [list, sentMessageId]);
  const stopFollowing = useCallback(() => {
    isFollowing.current = false;
  }, []);
  return { isFarAway, stopFollowing };
}
