import { useEffect, useState } from 'react';
import { isFieldInUse } from './writing';
import { neighbourOf, wayUp, type Step } from './neighbour';

export interface FocusWish {
  /** Something opens now; `takesFocus` false: the keyboard stays where it is. */
  note(takesFocus?: boolean): void;
  /** Whether the user pressed for what opened last; says so once. */
  take(): boolean;
  /** As the panel goes: what it has of the focus returns to where the user last pressed for a result. */
  giveBack(): void;
}

function createFocusWish() {
  let isPressing = false;
  let isWanted = false;
  let pressed: Element | null = null;
  let way: Step[] = [];
  const press = () => {
    isPressing = true;
    setTimeout(() => (isPressing = false));
  };
  return {
    watch() {
      document.addEventListener('click', press, true);
      return () => document.removeEventListener('click', press, true);
    },
    note(takesFocus = true) {
      isWanted = isPressing && takesFocus;
      const active = document.activeElement;
      if (!isPressing || active?.closest('aside')) return;
      pressed = active;
      way = wayUp(active ?? undefined);
    },
    take() {
      const wasWanted = isWanted;
      isWanted = false;
      // The panel may have taken a while to come.
      return wasWanted && !isFieldInUse();
    },
    giveBack() {
      const active = document.activeElement;
      const isLost = active === document.body || active?.closest('aside');
      // Beside the panel a row has fewer buttons.
      const place = pressed?.isConnected ? pressed : neighbourOf(way);
      if (!isLost || !(place instanceof HTMLElement)) return;
      place.focus({ preventScroll: true });
      // Whoever reads by mouse has scrolled where he wants to be.
      if (place.matches(':focus-visible')) place.scrollIntoView({ block: 'nearest' });
    },
  };
}

/** Where the user has pressed for a result, the keyboard goes on in it; answers open results too, while he writes. */
export function useFocusWish(): FocusWish {
  const [wish] = useState(createFocusWish);
  useEffect(() => wish.watch(), [wish]);
  return wish;
}
