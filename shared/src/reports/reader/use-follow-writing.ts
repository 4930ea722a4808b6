import { useEffect, type RefObject } from 'react';

/** In px. */
const NEAR_END = 60;
/** A scroll this soon after a gesture is the user's; others come from the growing text. */
const GESTURE_MS = 250;
const PAUSE_MS = 80;
const GESTURES = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;

/** Scrolls along while a report is being written, until the user scrolls up. */
export function useFollowWriting(scroller: RefObject<HTMLElement | null>, isWriting: boolean): void {
  useEffect(() => {
    const box = scroller.current;
    const text = box?.firstElementChild;
    if (!isWriting || !box || !text) return;
    let isFollowing = true;
    let gestureAt = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const distanceToEnd = () => box.scrollHeight - box.scrollTop - box.clientHeight;

    const updateFollowing = () => {
      if (distanceToEnd() <= NEAR_END) isFollowing = true;
      else if (performance.now() - gestureAt < GESTURE_MS) isFollowing = false;
    };
    const noteGesture = () => {
      gestureAt = performance.now();
    };
    const scrollToEnd = () => {
      timer = undefined;
      if (!isFollowing) return;
      const isNear = distanceToEnd() < box.clientHeight;
      box.scrollTo({ top: box.scrollHeight, behavior: isNear ? 'smooth' : 'instant' });
    };
    const growth = new ResizeObserver(() => {
      timer ??= setTimeout(scrollToEnd, PAUSE_MS);
    });
    growth.observe(text);
    box.addEventListener('scroll', updateFollowing, { passive: true });
    for (const gesture of GESTURES) box.addEventListener(gesture, noteGesture, { passive: true });
    return () => {
      clearTimeout(timer);
      growth.disconnect();
      box.removeEventListener('scroll', updateFollowing);
      for (const gesture of GESTURES) box.removeEventListener(gesture, noteGesture);
    };
  }, [scroller, isWriting]);
}
