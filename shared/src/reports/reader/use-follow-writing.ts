import { useEffect, type RefObject } from 'react';

/** In px from the end. */
const NEAR_END = 60;
const GESTURE_MS = 250;
const PAUSE_MS = 80;
const GESTURES = ['wheel', 'touchstart', 'pointerdown', 'keydown'] as const;

/** Keeps the end of a report in sight while it is being written, until the reader goes back to read. */
export function useFollowWriting(scroller: RefObject<HTMLElement | null>, isWriting: boolean): void {
  useEffect(() => {
    const box = scroller.current;
    const text = box?.firstElementChild;
    if (!isWriting || !box || !text) return;
    let follows = true;
    let gestureAt = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const fromEnd = () => box.scrollHeight - box.scrollTop - box.clientHeight;

    const note = () => {
      if (fromEnd() <= NEAR_END) follows = true;
      else if (performance.now() - gestureAt < GESTURE_MS) follows = false;
    };
    const touch = () => {
      gestureAt = performance.now();
    };
    const toEnd = () => {
      timer = undefined;
      if (!follows) return;
      const isNear = fromEnd() < box.clientHeight;
      box.scrollTo({ top: box.scrollHeight, behavior: isNear ? 'smooth' : 'instant' });
    };
    const growth = new ResizeObserver(() => {
      timer ??= setTimeout(toEnd, PAUSE_MS);
    });
    growth.observe(text);
    box.addEventListener('scroll', note, { passive: true });
    for (const gesture of GESTURES) box.addEventListener(gesture, touch, { passive: true });
    return () => {
      clearTimeout(timer);
      growth.disconnect();
      box.removeEventListener('scroll', note);
      for (const gesture of GESTURES) box.removeEventListener(gesture, touch);
    };
  }, [scroller, isWriting]);
}
