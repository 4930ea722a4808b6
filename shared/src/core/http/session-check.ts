import { getGlobalAuthTokenStorage } from '../session/global-token-store';

/**
 * Returns whether requests can be sent with the stored session. One that expires soon is renewed only if a `TokenRefreshCallback`
 * is set, which no page does so far: a session lasts until the service refuses it with a 401.
 */
export async function checkAndHandleToken(): Promise<boolean> {
  const tokens = getGlobalAuthTokenStorage();
  if (!(await tokens.checkAuthStatus())) return false;
  if (!tokens.hasTokenRefreshCallback() || !(await tokens.isTokenExpiringSoon())) return true;
  console.debug('Token needs refresh, attempting refresh...');
  const refreshed = await tokens.refreshTokenIfNeeded();
  console.debug(refreshed ? 'Token refresh successful' : 'Failed to refresh token');
  return refreshed || tokens.checkAuthStatus();
}
