import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-state';

/**
 * Everything the shell shows of a user, each part on its own; false when a part could not be read. A user who comes
 * back keeps the open chat.
 */
export async function loadForUser(
  { getState }: StoreApi<NavigationContextValue>,
  comesBack: boolean,
): Promise<boolean> {
  const shell = getState();
  await Promise.all([
    shell.refreshConversations(!comesBack),
    shell.refreshUserInfo(),
    shell.refreshFiles(),
    shell.refreshVersions(),
    shell.refreshNotification(),
    shell.isFavoriteMode ? shell.refreshFavoriteGroups() : undefined,
  ]);
  const { chatListFailed, userInfoFailed, fileListFailed, favoriteGroupsFailed } = getState();
  return !(chatListFailed || userInfoFailed || fileListFailed || favoriteGroupsFailed);
}
