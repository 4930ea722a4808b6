import type { StoreApi } from 'zustand';
import { onReturn } from '@/platform/on-return';
import type { NavigationContextValue } from './navigation-state';

const RETRY_MS = 15_000;

/**
 * Retries the chat list after a failed refresh, until it succeeds; returns a function to stop. The first load
 * is retried by `useAccountLoad` instead.
 */
export function retryChatList({ getState, subscribe }: StoreApi<NavigationContextValue>): () => void {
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
  const stopListening = onReturn(retry);
  return () => {
    clearTimeout(timer);
    stopListening();
    unsubscribe();
  };
}
