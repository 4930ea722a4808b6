import type { StoreApi } from 'zustand';
import type { NavigationContextValue } from './navigation-context';
import type { UserInfo } from './types';

/** Writes what was changed into the user's record, wherever that is shown, and reads it anew: that may fail. */
export async function changeUserInfo(
  shell: StoreApi<NavigationContextValue>,
  fields: Partial<UserInfo>,
): Promise<void> {
  const { userInfo, setUserInfo, refreshUserInfo } = shell.getState();
  if (userInfo) setUserInfo({ ...userInfo, ...fields });
  await refreshUserInfo();
}
