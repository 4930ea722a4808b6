import type { StoreApi } from 'zustand';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { NavigationContextValue } from './navigation-state';

/** Time enough for a question asked on a phone, or for a search that runs every morning. */
const AWAY_MS = 5 * 60_000;

/**
 * Whoever looks at the window again finds the chats and points that other devices and scheduled searches have changed
 * meanwhile. Gives the way to stop.
 */
export function readOnReturn({ getState }: StoreApi<NavigationContextValue>): () => void {
  let readAt = Date.now();
  function look(): void {
    const isRecent = Math.abs(Date.now() - readAt) < AWAY_MS;
    if (isRecent || document.visibilityState === 'hidden' || !getState().chatListLoaded) return;
    readAt = Date.now();
    void getState().refreshConversations(false);
    emitCrossPlatformEvent('credit_done', {});
  }
  window.addEventListener('focus', look);
  // A machine that wakes up may still have the window in front.
  window.addEventListener('online', look);
  document.addEventListener('visibilitychange', look);
  return () => {
    window.removeEventListener('focus', look);
    window.removeEventListener('online', look);
    document.removeEventListener('visibilitychange', look);
  };
}
