import { getGlobalAuthTokenStorage } from '../session/global-token-store';

/**
 * Whether a request can go out with the stored session. One that ends soon is renewed first where that is
 * possible; a renewal that fails costs nothing while the present token is still good.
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
