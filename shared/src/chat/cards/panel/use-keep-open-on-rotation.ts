import { useEffect, useMemo, useRef } from 'react';
import type { StoreApi } from 'zustand';
import type { PanelState } from './panel-state';

/** The chat that was last unmounted, and whether in the layout for phones. Null without an open panel that the user had opened. */
let leftOpen: { chatId: number; onPhone: boolean } | null = null;

/**
 * Rotating a phone can change the layout, which remounts the chat. A panel that the user has opened then stays open, even if it
 * covers the chat.
 */
export function useKeepOpenOnRotation(store: StoreApi<PanelState>, onPhone: boolean) {
  /** The chat whose panel the user has opened. */
  const openedByUser = useRef<number | null>(null);
  /** The chat whose panel was open before the rotation. */
  const openBeforeRotation = useRef<number | null>(null);
  useEffect(() => {
    // The layout has changed since the chat was unmounted, so the phone was rotated.
    if (leftOpen && leftOpen.onPhone !== onPhone) {
      openBeforeRotation.current = leftOpen.chatId;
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
      /** Whether this chat's panel was open before the rotation. True only once. */
      consumeRotation(chatId: number): boolean {
        const wasOpen = openBeforeRotation.current === chatId;
        openBeforeRotation.current = null;
        return wasOpen;
      },
    }),
    [store],
  );
}
