import { useCallback, useRef } from 'react';
import { isWritingInPanel, type FocusWish } from '@/design/overlay';
import { useOptionalCustomerStore } from '@/prospects/store/store';
import type { PanelStore } from './panel-store';
import type { ChatCardSidebarTab } from './panel-tab';

/** Why a tab opens: somebody has pressed something, an answer has brought a result, or more of one that is there. */
export type Cause = 'press' | 'answer' | 'records';

interface Surroundings {
  /** Whether the panel stands beside the chat; else it would cover the answer that is being read. */
  hasRoom(): boolean;
  focusWish: FocusWish;
  /** The user has opened something here. */
  noteWish(): void;
}

/** Opens tabs: what the user asks for in front, what comes by itself without taking anything from under their hands. */
export function useOpening({ store, dispatch }: PanelStore, { hasRoom, focusWish, noteWish }: Surroundings) {
  const customers = useOptionalCustomerStore();
  const stopWaiting = useRef<() => void>(undefined);
  return useCallback(
    (tab: ChatCardSidebarTab, cause: Cause = 'press') => {
      const isPressed = cause === 'press';
      const isTicking = !isPressed && !!customers?.getState().selectedCompanyIds.length;
      if (tab.kind === 'prospects') stopWaiting.current?.();
      // Ticks go with their list, and there is one place for lists: the next one comes when nothing is ticked any more.
      if (isTicking && tab.kind === 'prospects') {
        const { visit } = store.getState();
        stopWaiting.current = customers?.subscribe(({ selectedCompanyIds }) => {
          if (selectedCompanyIds.length) return;
          stopWaiting.current?.();
          dispatch({ type: 'open', tab, visit, isWaiting: true, isBehind: true });
        });
        return;
      }
      focusWish.note(isPressed);
      if (isPressed) noteWish();
      dispatch({
        type: 'open',
        tab,
        isAutomatic: cause === 'records',
        isWaiting: !isPressed && !hasRoom(),
        isBehind: isTicking || (!isPressed && isWritingInPanel()),
      });
    },
    [store, dispatch, customers, focusWish, hasRoom, noteWish],
  );
}
