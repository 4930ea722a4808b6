import { useEffect, useMemo, useRef } from 'react';
import type { StoreApi } from 'zustand';
import type { ChatId } from '@/conversation/types';
import type { PanelState } from './panel-state';

/** Set when a chat is unmounted whose panel the user has opened and not closed. `onPhone`: it had the layout for phones. */
let leftOpen: { chatId: ChatId; onPhone: boolean } | null = null;

/**
 * Rotating a phone can change the layout, which remounts the chat. A panel that the user has opened then stays open, even if it
 * covers the chat.
 */
export function useKeepOpenOnRotation(store: StoreApi<PanelState>, onPhone: boolean) {
  /** The chat whose panel the user has opened. */
  const openedByUser = useRef<ChatId | null>(null);
  /** The chat that was remounted by the rotation. */
  const rotated = useRef<ChatId | null>(null);
  useEffect(() => {
    // The layout has changed since the chat was unmounted, so the phone was rotated.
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
