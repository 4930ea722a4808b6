import { useEffect, useState } from 'react';
import { isEditableTarget } from '@/design/controls/input/is-editable-target';

/** Keys and the wheel move a view smoothly; a held scrollbar moves it for as long as it is held. */
const MOVES_FOR_MS = 1000;

function createHand() {
  let last = -Infinity;
  let isHeld = false;
  const note = ({ type, target }: Event) => {
    // Whoever writes moves no view.
    if (type === 'keydown' && isEditableTarget(target)) return;
    last = performance.now();
    if (type.startsWith('pointer')) isHeld = type === 'pointerdown';
  };
  const events = ['wheel', 'touchmove', 'keydown', 'pointerdown', 'pointerup', 'pointercancel'];
  return {
    watch() {
      for (const name of events) window.addEventListener(name, note, { capture: true, passive: true });
      return () => events.forEach((name) => window.removeEventListener(name, note, true));
    },
    isMoving: () => isHeld || performance.now() - last < MOVES_FOR_MS,
  };
}

/** Tells whether a view that scrolls may do so by the user's hand; the browser also moves it when its content changes. */
export function useHand(): () => boolean {
  const [hand] = useState(createHand);
  useEffect(() => hand.watch(), [hand]);
  return hand.isMoving;
}
