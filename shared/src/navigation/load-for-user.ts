import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-state';

/**
 * Loads all data of the user that the shell shows. Returns false, so that it is retried, if a list or the user record failed. On
 * a reload the open chat stays open.
 */
export async function loadForUser(
  { getState }: StoreApi<NavigationContextValue>,
  isReload: boolean,
): Promise<boolean> {
  const state = getState();
  await Promise.all([
    state.refreshConversations(!isReload),
    state.refreshUserInfo(),
    state.refreshFiles(),
    state.refreshVersions(),
    state.refreshNotification(),
    state.isFavoriteMode ? state.refreshFavoriteGroups() : undefined,
  ]);
  const { chatListFailed, userInfoFailed, fileListFailed, favoriteGroupsFailed } = getState();
  return !(chatListFailed || userInfoFailed || fileListFailed || favoriteGroupsFailed);
}
