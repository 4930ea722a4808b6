import type { StoreApi } from 'zustand';
import { onReturn } from '@/platform/on-return';
import type { NavigationContextValue } from './navigation-state';

const RETRY_MS = 15_000;

/**
 * A chat list that was read before and could not be read again is tried again by itself, until it works. The first
 * reading belongs to the account's load. Gives the way to stop.
 */
export function mendChatList({ getState, subscribe }: StoreApi<NavigationContextValue>): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const retry = () => {
    clearTimeout(timer);
    timer = undefined;
    const { chatListFailed, chatListLoaded, chatListLoading, refreshConversations } = getState();
    if (chatListFailed && chatListLoaded && !chatListLoading) void refreshConversations(false);
  };
  const unsubscribe = subscribe(({ chatListFailed, chatListLoaded, chatListLoading }) => {
    if (timer !== undefined || !chatListFailed || !chatListLoaded || chatListLoading) return;
    timer = setTimeout(retry, RETRY_MS);
  });
  const stopLooking = onReturn(retry);
  return () => {
    clearTimeout(timer);
    stopLooking();
    unsubscribe();
  };
}
