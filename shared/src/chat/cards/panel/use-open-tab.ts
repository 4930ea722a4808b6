import { useCallback, useRef } from 'react';
import { isTypingInPanel, subscribeToOverlays, type PanelFocus } from '@/design/overlay';
import { useCustomerStore } from '@/prospects/store/store';
import type { PanelStore } from './panel-store';
import { PANEL_LABEL, type ChatCardSidebarTab } from './tabs';

/** Why a tab opens: the user pressed something, or an answer brought a result or customs records, which arrive bit by bit. */
export type OpenCause = 'press' | 'answer' | 'records';

interface Options {
  /** True if the panel fits beside the chat; otherwise it would cover the answer. */
  hasRoom(): boolean;
  panelFocus: PanelFocus;
  /** Called when the user opens something. */
  onUserOpen(): void;
}

/** Ignores the dialog that contains the panel itself on phones. */
const isDialogOpen = (): boolean =>
  [...document.querySelectorAll('[role=dialog]:not([inert])')].some(
    (dialog) => !dialog.querySelector(`[aria-label=${PANEL_LABEL}]`),
  );

/** Opens tabs. Tabs that the user requests become active; automatic ones do not interrupt the user's work. */
export function useOpenTab({ store, dispatch }: PanelStore, { hasRoom, panelFocus, onUserOpen }: Options) {
  const customers = useCustomerStore();
  const stopWaiting = useRef<() => void>(undefined);
  /** Whether companies are selected, or a dialog is open that may belong to the panel or to the agent's settings in its place. */
  const isInUse = useCallback(() => {
    const { isOpen, agentId } = store.getState();
    const hasSelection = customers.getState().selectedCompanyIds.length > 0;
    return hasSelection || ((isOpen || agentId !== null) && isDialogOpen());
  }, [store, customers]);

  /**
   * There is only one tab for lists: replacing it waits until no company is selected and no dialog is open.
   */
  const replaceListWhenFree = useCallback(
    (tab: ChatCardSidebarTab) => {
      const { visit } = store.getState();
      const openWhenFree = () => {
        // A newer list may have replaced this one since the overlay has notified.
        if (stopWaiting.current !== stop || isInUse()) return;
        stop();
        // Meanwhile the user may have closed the panel, or be reading another tab.
        dispatch({ type: 'open', tab, visit, keepClosed: true, inBackground: true });
      };
      // When the overlay notifies, its dialog is still in the page.
      const unsubscribers = [
        customers.subscribe(openWhenFree),
        subscribeToOverlays(() => void setTimeout(openWhenFree)),
      ];
      const stop = () => {
        stopWaiting.current = undefined;
        for (const unsubscribe of unsubscribers) unsubscribe();
      };
      stopWaiting.current = stop;
    },
    [store, dispatch, customers, isInUse],
  );

  return useCallback(
    (tab: ChatCardSidebarTab, cause: OpenCause = 'press') => {
      const isPressed = cause === 'press';
      const wouldInterrupt = !isPressed && isInUse();
      if (tab.kind === 'prospects') {
        stopWaiting.current?.();
        if (wouldInterrupt) {
          replaceListWhenFree(tab);
          return;
        }
      }
      panelFocus.noteOpening(isPressed);
      if (isPressed) onUserOpen();
      dispatch({
        type: 'open',
        tab,
        // Records arrive one after the other: a tab that the user has closed must not return with each of them.
        isUpdate: cause === 'records',
        keepClosed: !isPressed && !hasRoom(),
        inBackground: wouldInterrupt || (!isPressed && isTypingInPanel()),
      });
    },
    [dispatch, isInUse, replaceListWhenFree, panelFocus, hasRoom, onUserOpen],
  );
}
