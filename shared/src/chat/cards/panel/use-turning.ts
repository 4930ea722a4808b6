import { useEffect, useMemo, useRef } from 'react';
import type { StoreApi } from 'zustand';
import type { ChatId } from '@/conversation/types';
import type { PanelState } from './panel-state';

/** The chat whose results the user had open when its window went, and whether that was a phone's. */
let leftOpen: { chatId: ChatId; onPhone: boolean } | null = null;

/** Turning a phone builds its chat anew. What the user has opened stays open then, also where it covers the chat. */
export function useTurning(store: StoreApi<PanelState>, onPhone: boolean) {
  const wished = useRef<ChatId | null>(null);
  const turned = useRef<ChatId | null>(null);
  useEffect(() => {
    if (leftOpen && leftOpen.onPhone !== onPhone) wished.current = turned.current = leftOpen.chatId;
    leftOpen = null;
    return () => {
      const { chatId, isOpen } = store.getState();
      leftOpen = isOpen && wished.current === chatId ? { chatId, onPhone } : null;
    };
  }, [store, onPhone]);
  return useMemo(
    () => ({
      noteWish: () => void (wished.current = store.getState().chatId),
      /** True once after each turn. */
      takeTurn(chatId: ChatId): boolean {
        const isTurned = turned.current === chatId;
        turned.current = null;
        return isTurned;
      },
    }),
    [store],
  );
}
