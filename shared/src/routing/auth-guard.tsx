import { useEffect, type ReactNode } from 'react';
import { getGlobalAuthTokenStorage, shouldSuppressUnauthorizedRedirect } from '@/core/session';
import { isWebAndDesktop } from '@/platform/platform';
import { openLoginGate } from './login-gate';
import { navigation, useCurrentRoutePath } from './navigation';
import { AUTH_CONFIG } from './paths';

const HOME = AUTH_CONFIG.redirectAfterLogin;

function openHome(errorText: string): void {
  try {
    navigation.navigate(HOME, { replace: true });
  } catch (error) {
    console.error(`[SimpleAuthGuard] ${errorText}:`, error);
  }
}

async function check(): Promise<void> {
  // While the session is being read or stored, it is unknown whether the user is signed in.
  if (shouldSuppressUnauthorizedRedirect()) return;
  const path = navigation.getCurrentRoute();
  const signedIn = await getGlobalAuthTokenStorage().checkAuthStatus();
  // The user has navigated meanwhile; the new page runs its own check.
  if (navigation.getCurrentRoute() !== path) return;
  if (signedIn || shouldSuppressUnauthorizedRedirect()) return;
  // On phones the dialog opens above the home screen, here above the requested one.
  if (!isWebAndDesktop()) openHome('跳转访客首页失败');
  // Without a target, the user stays on the page after signing in.
  openLoginGate(path && path !== HOME ? { redirectTo: path } : undefined);
}

interface SimpleAuthGuardProps {
  /** The `requiresAuth` of the rendered route. */
  requireAuth?: boolean;
  /** Only repeats the check when it changes; the check reads the stored session itself. */
  isAuthenticated?: boolean;
  loading?: boolean;
  children?: ReactNode;
}

/** Opens the sign-in dialog above screens that need a session. The screen itself is always rendered. */
export function SimpleAuthGuard({
  requireAuth = true,
  isAuthenticated = false,
  loading = false,
  children,
}: SimpleAuthGuardProps) {
  const path = useCurrentRoutePath();
  useEffect(() => {
    if (loading || !requireAuth) return;
    check().catch((error: unknown) => {
      console.error('[SimpleAuthGuard] 认证检查失败:', error);
      openHome('跳转登录后首页失败');
      openLoginGate();
    });
  }, [path, requireAuth, isAuthenticated, loading]);
  return <>{children}</>;
}
