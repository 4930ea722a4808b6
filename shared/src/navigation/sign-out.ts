import { useCallback } from 'react';
import { useAuthStore } from '@/core/auth';
import { showGlobalToast } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { navigationContext } from './navigation-context';

/** Tells the page that the user is leaving, before anything is taken away. */
export function triggerUzoLogoutEvent(): void {
  try {
    window.dispatchEvent(new Event('UzoLogout'));
  } catch (error) {
    console.error('Failed to trigger UzoLogout event:', error);
  }
}

/** The one way out, wherever the user asks for it. A menu closes itself first. */
export function useSignOut(): () => Promise<void> {
  const auth = useAuthStore();
  const shell = navigationContext.useStoreApi();
  return useCallback(async () => {
    try {
      triggerUzoLogoutEvent();
      await auth.getState().clearAuthData();
      shell.getState().clearAvatarBlobUrl();
      navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });
    } catch {
      showGlobalToast('退出登录失败', 'error');
    }
  }, [auth, shell]);
}
