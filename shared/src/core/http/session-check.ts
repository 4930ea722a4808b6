import { getGlobalAuthTokenStorage } from '../session/global-token-store';

/**
 * Returns whether requests can be sent with the stored session. The client itself does not renew sessions: the service ends them
 * with a 401. Only a page that has set a `TokenRefreshCallback` renews one that expires soon.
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
