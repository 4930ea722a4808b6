import { useCallback, useRef } from 'react';
import { isTypingInPanel, subscribeToOverlays, type PanelFocus } from '@/design/overlay';
import { useOptionalCustomerStore } from '@/prospects/store/store';
import type { PanelStore } from './panel-store';
import { PANEL_LABEL, type ChatCardSidebarTab } from './panel-tab';

/** Why a tab opens: somebody has pressed something, an answer has brought a result, or more of one that is there. */
export type Cause = 'press' | 'answer' | 'records';

interface Surroundings {
  /** Whether the panel stands beside the chat; else it would cover the answer that is being read. */
  hasRoom(): boolean;
  panelFocus: PanelFocus;
  /** The user has opened something here. */
  noteWish(): void;
}

/** Dialogs of a tab go with it. On a phone the panel itself stands in one, which does not count. */
const isDialogOpen = (): boolean =>
  [...document.querySelectorAll('[role=dialog]:not([inert])')].some(
    (dialog) => !dialog.querySelector(`[aria-label=${PANEL_LABEL}]`),
  );

/** Opens tabs: what the user asks for in front, what comes by itself without taking anything from under their hands. */
export function useOpening({ store, dispatch }: PanelStore, { hasRoom, panelFocus, noteWish }: Surroundings) {
  const customers = useOptionalCustomerStore();
  const stopWaiting = useRef<() => void>(undefined);
  return useCallback(
    (tab: ChatCardSidebarTab, cause: Cause = 'press') => {
      const isPressed = cause === 'press';
      const isInUse = () => {
        const { isOpen, agentId } = store.getState();
        const hasTicks = !!customers?.getState().selectedCompanyIds.length;
        return hasTicks || ((isOpen || agentId !== null) && isDialogOpen());
      };
      const mustWait = !isPressed && isInUse();
      if (tab.kind === 'prospects') stopWaiting.current?.();
      // There is one place for lists: the next one comes when nothing is ticked in this one and no dialog open.
      if (mustWait && tab.kind === 'prospects') {
        const { visit } = store.getState();
        const look = () => {
          if (isInUse()) return;
          stopWaiting.current?.();
          dispatch({ type: 'open', tab, visit, isWaiting: true, isBehind: true });
        };
        // A dialog that closes is still in the page when its overlay says so.
        const stops = [customers?.subscribe(look), subscribeToOverlays(() => void setTimeout(look))];
        stopWaiting.current = () => {
          stopWaiting.current = undefined;
          for (const stop of stops) stop?.();
        };
        return;
      }
      panelFocus.noteOpening(isPressed);
      if (isPressed) noteWish();
      dispatch({
        type: 'open',
        tab,
        isAutomatic: cause === 'records',
        isWaiting: !isPressed && !hasRoom(),
        isBehind: mustWait || (!isPressed && isTypingInPanel()),
      });
    },
    [store, dispatch, customers, panelFocus, hasRoom, noteWish],
  );
}
