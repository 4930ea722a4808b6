import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-context';
import type { UserInfo } from './types';

/**
 * Updates the user record at once in all screens, then reads it again. The update is visible even if the
 * reading fails.
 */
export async function changeUserInfo(
  store: StoreApi<NavigationContextValue>,
  fields: Partial<UserInfo>,
): Promise<void> {
  const { userInfo, setUserInfo, refreshUserInfo } = store.getState();
  if (userInfo) setUserInfo({ ...userInfo, ...fields });
  await refreshUserInfo();
}
