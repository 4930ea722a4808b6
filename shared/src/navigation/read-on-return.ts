import type { StoreApi } from 'zustand';
import { AWAY_MS, onReturn } from '@/platform/on-return';
import { getUser } from './api';
import type { NavigationContextValue } from './navigation-state';

/** Others may have invited the user to an organisation, or changed what they may do in it. */
async function lookAtUser({ getState }: StoreApi<NavigationContextValue>): Promise<void> {
  const { userInfo, refreshUserInfo } = getState();
  if (!userInfo) return;
  const { data, error } = await getUser(userInfo.user_id);
  if (error !== undefined || getState().userInfo !== userInfo) return;
  if (JSON.stringify(data) !== JSON.stringify(userInfo)) void refreshUserInfo();
}

/** Whoever looks at the window again finds what others have changed meanwhile. Gives the way to stop. */
export function readOnReturn(store: StoreApi<NavigationContextValue>): () => void {
  const stops = [
    onReturn(() => void lookAtUser(store)),
    onReturn(() => {
      const { chatListLoaded, refreshConversations } = store.getState();
      if (chatListLoaded) void refreshConversations(false);
    }, AWAY_MS),
  ];
  return () => stops.forEach((stop) => stop());
}
