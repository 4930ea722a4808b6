import type { StoreApi } from 'zustand';
import { onReturn } from '@/platform/on-return';
import { getUser } from './api';
import type { NavigationContextValue } from './navigation-state';

/** Time enough for a question asked on a phone, or for a search that runs every morning. */
const AWAY_MS = 5 * 60_000;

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
  let readAt = Date.now();
  return onReturn(() => {
    void lookAtUser(store);
    const { chatListLoaded, refreshConversations } = store.getState();
    if (Math.abs(Date.now() - readAt) < AWAY_MS || !chatListLoaded) return;
    readAt = Date.now();
    void refreshConversations(false);
  });
}
