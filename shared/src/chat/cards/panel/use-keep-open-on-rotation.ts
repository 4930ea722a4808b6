import { useEffect, useMemo, useRef } from 'react';
import type { StoreApi } from 'zustand';
import type { ChatId } from '@/conversation/types';
import type { PanelState } from './panel-state';

/** The chat whose panel was open when its window was unmounted, and whether that was on a phone layout. */
let leftOpen: { chatId: ChatId; onPhone: boolean } | null = null;

/** Rotating a phone remounts the chat. A panel that the user opened stays open then, also if it covers the chat. */
export function useKeepOpenOnRotation(store: StoreApi<PanelState>, onPhone: boolean) {
  /** The chat whose panel the user has opened. */
  const openedByUser = useRef<ChatId | null>(null);
  /** The chat that was remounted by the rotation. */
  const rotated = useRef<ChatId | null>(null);
  useEffect(() => {
    if (leftOpen && leftOpen.onPhone !== onPhone) {
      rotated.current = leftOpen.chatId;
      openedByUser.current = leftOpen.chatId;
    }
    leftOpen = null;
    return () => {
      const { chatId, isOpen } = store.getState();
      leftOpen = isOpen && openedByUser.current === chatId ? { chatId, onPhone } : null;
    };
  }, [store, onPhone]);
  return useMemo(
    () => ({
      onUserOpen: () => void (openedByUser.current = store.getState().chatId),
      /** Returns true once after each rotation. */
      consumeRotation(chatId: ChatId): boolean {
        const isRotated = rotated.current === chatId;
        rotated.current = null;
        return isRotated;
      },
    }),
    [store],
  );
}
