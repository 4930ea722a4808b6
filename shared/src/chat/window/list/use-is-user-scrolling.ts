import { useEffect, useState } from 'react';
import { isEditableTarget } from '@/design/controls/input/is-editable-target';

/** Smooth scrolling by keys and wheel continues for this long. */
const SMOOTH_SCROLL_MS = 1000;

function createScrollTracker() {
  let last = -Infinity;
  let isHeld = false;
  const onInput = ({ type, target }: Event) => {
    // Typing does not scroll.
    if (type === 'keydown' && isEditableTarget(target)) return;
    last = performance.now();
    if (type.startsWith('pointer')) isHeld = type === 'pointerdown';
  };
  const events = ['wheel', 'touchmove', 'keydown', 'pointerdown', 'pointerup', 'pointercancel'];
  return {
    watch() {
      for (const name of events) window.addEventListener(name, onInput, { capture: true, passive: true });
      return () => events.forEach((name) => window.removeEventListener(name, onInput, true));
    },
    isUserScrolling: () => isHeld || performance.now() - last < SMOOTH_SCROLL_MS,
  };
}

/**
 * Returns a function that tells whether a scroll event can come from the user; the browser also scrolls when
 * the content changes.
 */
export function useIsUserScrolling(): () => boolean {
  const [tracker] = useState(createScrollTracker);
  useEffect(() => tracker.watch(), [tracker]);
  return tracker.isUserScrolling;
}
