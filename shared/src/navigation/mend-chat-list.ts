import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-state';

const RETRY_MS = 15_000;

/**
 * A chat list that was read before and could not be read again is tried again by itself, until it works. The first
 * reading belongs to the account's load. Gives the way to stop.
 */
export function mendChatList({ getState, subscribe }: StoreApi<NavigationContextValue>): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = subscribe(({ chatListFailed, chatListLoaded, chatListLoading }) => {
    if (timer !== undefined || !chatListFailed || !chatListLoaded || chatListLoading) return;
    timer = setTimeout(() => {
      timer = undefined;
      if (getState().chatListFailed) void getState().refreshConversations(false);
    }, RETRY_MS);
  });
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}
