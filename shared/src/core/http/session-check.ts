import { getGlobalAuthTokenStorage } from '../session/global-token-store';

/**
 * Returns whether requests can be sent with the stored session, and renews a session that expires soon. If
 * the renewal fails, the present token is used for as long as it is valid.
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
