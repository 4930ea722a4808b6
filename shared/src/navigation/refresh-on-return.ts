import type { StoreApi } from 'zustand';
import { MIN_AWAY_MS, onReturn } from '@/platform/on-return';
import { getUser } from './api';
import type { NavigationContextValue } from './navigation-state';

/** Reads the user record again: others may have invited the user to an organisation or changed their role. */
async function refreshUser({ getState }: StoreApi<NavigationContextValue>): Promise<void> {
  const { userInfo, userInfoFailed, refreshUserInfo } = getState();
  if (!userInfo) return;
  // Not by `refreshUserInfo`, which shows failures.
  const { data, error } = await getUser(userInfo.user_id);
  if (error !== undefined || getState().userInfo !== userInfo) return;
  if (userInfoFailed || JSON.stringify(data) !== JSON.stringify(userInfo)) void refreshUserInfo();
}

/** Refreshes user record and chat list when the user returns to the window; returns a function to stop. */
export function refreshOnReturn(store: StoreApi<NavigationContextValue>): () => void {
  const unsubscribers = [
    onReturn(() => void refreshUser(store)),
    onReturn(() => {
      const { chatListLoaded, refreshConversations } = store.getState();
      if (chatListLoaded) void refreshConversations(false);
    }, MIN_AWAY_MS),
  ];
  return () => unsubscribers.forEach((unsubscribe) => unsubscribe());
}
