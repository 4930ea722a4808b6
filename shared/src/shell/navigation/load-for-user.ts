import type { NavigationContextValue } from './navigation-context';

/** Everything the shell shows of a user, each part on its own. A user who comes back keeps the open chat. */
export function loadForUser(navigation: NavigationContextValue, comesBack: boolean): void {
  void navigation.refreshConversations(!comesBack);
  void navigation.refreshUserInfo();
  void navigation.refreshFiles();
  void navigation.refreshVersions();
  void navigation.refreshNotification();
  if (navigation.isFavoriteMode) void navigation.refreshFavoriteGroups();
}

/** What could not be read while there was no connection. */
export function loadWhatFailed(navigation: NavigationContextValue): void {
  if (navigation.chatListFailed) void navigation.refreshConversations(false);
  if (navigation.userInfoFailed) void navigation.refreshUserInfo();
  if (navigation.fileListFailed) void navigation.refreshFiles();
  if (navigation.favoriteGroupsFailed) void navigation.refreshFavoriteGroups();
}
