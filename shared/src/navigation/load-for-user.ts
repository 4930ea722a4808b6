import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-state';

/**
 * Loads all data of the user that the shell shows. Returns false if a part failed. On a reload the open chat
 * stays open.
 */
export async function loadForUser(
  { getState }: StoreApi<NavigationContextValue>,
  isReload: boolean,
): Promise<boolean> {
  const shell = getState();
  await Promise.all([
    shell.refreshConversations(!isReload),
    shell.refreshUserInfo(),
    shell.refreshFiles(),
    shell.refreshVersions(),
    shell.refreshNotification(),
    shell.isFavoriteMode ? shell.refreshFavoriteGroups() : undefined,
  ]);
  const { chatListFailed, userInfoFailed, fileListFailed, favoriteGroupsFailed } = getState();
  return !(chatListFailed || userInfoFailed || fileListFailed || favoriteGroupsFailed);
}
