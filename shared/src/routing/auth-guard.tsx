import { useEffect, type ReactNode } from 'react';
import { getGlobalAuthTokenStorage, shouldSuppressUnauthorizedRedirect } from '@/core/session';
import { isWebAndDesktop } from '@/platform/platform';
import { openLoginGate } from './login-gate';
import { navigation, useCurrentRoutePath } from './navigation';
import { AUTH_CONFIG } from './paths';
import { routeOf } from './router';

/** Parameter of the fragment by which another page hands its session over. */
export const AUTH_DATA_PARAM = 'auth_data';
const HOME = AUTH_CONFIG.redirectAfterLogin;

const hasAuthenticatedWebHash = (): boolean => window.location.hash.includes(AUTH_DATA_PARAM);

function replaceBy(path: string, failure: string): void {
  try {
    navigation.navigate(path, { replace: true });
  } catch (error) {
    console.error(`[SimpleAuthGuard] ${failure}:`, error);
  }
}

async function check(requireAuth: boolean): Promise<void> {
  if (shouldSuppressUnauthorizedRedirect()) return;
  const path = navigation.getCurrentRoute();
  const signedIn = await getGlobalAuthTokenStorage().checkAuthStatus();
  // The user has gone on meanwhile; the page they are on now is checked by itself.
  if (navigation.getCurrentRoute() !== path) return;
  if (routeOf(path)?.requiresAuth === false) {
    if (signedIn && path === AUTH_CONFIG.loginRoute && !hasAuthenticatedWebHash())
      replaceBy(HOME, '重定向到主页失败');
    return;
  }
  if (!requireAuth || signedIn || hasAuthenticatedWebHash() || shouldSuppressUnauthorizedRedirect()) return;
  if (!isWebAndDesktop()) replaceBy(HOME, '跳转访客首页失败');
  openLoginGate(path && path !== HOME ? { redirectTo: path } : undefined);
}

interface SimpleAuthGuardProps {
  requireAuth?: boolean;
  isAuthenticated?: boolean;
  loading?: boolean;
  children?: ReactNode;
}

/** Never hides a screen: where one needs a session and there is none, the sign-in dialog opens over it. */
export function SimpleAuthGuard({
  requireAuth = true,
  isAuthenticated = false,
  loading = false,
  children,
}: SimpleAuthGuardProps) {
  const path = useCurrentRoutePath();
  useEffect(() => {
    if (loading) return;
    check(requireAuth).catch((error: unknown) => {
      console.error('[SimpleAuthGuard] 认证检查失败:', error);
      replaceBy(HOME, '跳转登录后首页失败');
      openLoginGate();
    });
  }, [path, requireAuth, isAuthenticated, loading]);
  return <>{children}</>;
}
