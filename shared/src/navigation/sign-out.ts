import { useCallback } from 'react';
import { useAuthStore } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** Notifies the page that the user is signing out, before any data is removed. */
export function triggerUzoLogoutEvent(): void {
  try {
    window.dispatchEvent(new Event('UzoLogout'));
  } catch (error) {
    console.error('Failed to trigger UzoLogout event:', error);
  }
}

/**
 * Returns the function that signs the user out; all sign-out buttons use it. Menus must close themselves
 * first.
 */
export function useSignOut(): () => Promise<void> {
  const auth = useAuthStore();
  return useCallback(async () => {
    try {
      triggerUzoLogoutEvent();
      await auth.getState().clearAuthData();
      navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });
    } catch {
      showGlobalToast('退出登录失败', 'error');
    }
  }, [auth]);
}
