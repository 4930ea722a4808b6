import { useEffect, useState } from 'react';
import { isFieldInUse } from './typing';
import { findNeighbour, recordPosition, type PositionLevel } from './neighbour';

export interface PanelFocus {
  /** Call when content opens in the panel; with `takesFocus` false the focus does not move. */
  noteOpening(takesFocus?: boolean): void;
  /** Whether the content should take the focus, because the user opened it; true only once for each opening. */
  consumeFocusRequest(): boolean;
  /** Call when the panel closes: moves the focus from it back to the control that opened it. */
  restore(): void;
}

function createPanelFocus() {
  let isPressing = false;
  let isFocusRequested = false;
  let opener: Element | null = null;
  let openerPosition: PositionLevel[] = [];
  const press = () => {
    isPressing = true;
    setTimeout(() => (isPressing = false));
  };
  return {
    listen() {
      document.addEventListener('click', press, true);
      return () => document.removeEventListener('click', press, true);
    },
    noteOpening(takesFocus = true) {
      isFocusRequested = isPressing && takesFocus;
      const active = document.activeElement;
      if (!isPressing || active?.closest('aside')) return;
      opener = active;
      openerPosition = recordPosition(active ?? undefined);
    },
    consumeFocusRequest() {
      const wasRequested = isFocusRequested;
      isFocusRequested = false;
      // The user may have started typing while the panel was loading.
      return wasRequested && !isFieldInUse();
    },
    restore() {
      const active = document.activeElement;
      const isLost = active === document.body || active?.closest('aside');
      // The opener may be gone, as rows have fewer buttons while the panel is open.
      const target = opener?.isConnected ? opener : findNeighbour(openerPosition);
      if (!isLost || !(target instanceof HTMLElement)) return;
      target.focus({ preventScroll: true });
      // Scrolls only for keyboard users.
      if (target.matches(':focus-visible')) target.scrollIntoView({ block: 'nearest' });
    },
  };
}

/**
 * Decides whether content that opens in a side panel takes the focus: only if the user opened it. Answers also open
 * results, possibly while the user is typing.
 */
export function usePanelFocus(): PanelFocus {
  const [panelFocus] = useState(createPanelFocus);
  useEffect(() => panelFocus.listen(), [panelFocus]);
  return panelFocus;
}
