import type { StoreApi } from 'zustand';
import { refreshAuthDataIfExpiring, type AuthContextValue, type AuthData } from '@/core/auth';
import { getEnvVar } from '@/core/settings';
import { showGlobalToast } from '@/design/theme';
import { CREDIT_MODAL_EMBEDDED_PATH } from '@/design/values/routes';
import { buildAuthenticatedWebUrl } from '@/navigation/authenticated-address';
import type { CreditState } from './store';

/** A session that is valid long enough for another page; null if there is none. */
async function getValidSession(
  auth: AuthContextValue,
  readAuth: () => AuthContextValue,
): Promise<AuthData | null> {
  if (!auth.isAuthenticated) return null;
  const session = await refreshAuthDataIfExpiring(auth.authData);
  // The user may have signed out or changed meanwhile.
  if (readAuth().authData?.userId !== auth.authData?.userId || !readAuth().isAuthenticated) return null;
  if (session && session !== auth.authData) await auth.setAuthData(session).catch(() => undefined);
  return session;
}

/** Opens the web site's membership page, signed in. */
export async function showMembershipPage(
  auth: StoreApi<AuthContextValue>,
  credit: StoreApi<CreditState>,
  show: (address: string) => void,
): Promise<void> {
  const session = await getValidSession(auth.getState(), auth.getState);
  if (!session) {
    showGlobalToast('登录态已失效，请重新登录', 'warning');
    return;
  }
  show(buildAuthenticatedWebUrl(session, CREDIT_MODAL_EMBEDDED_PATH, getEnvVar('DOMAIN', '')));
  // That page refreshes the balance only for itself.
  void credit.getState().refreshCredit();
}

/** In seconds. */
const REFRESH_DELAYS = [0, 5, 15, 30, 60, 120, 300];

/**
 * Refreshes the balance several times after a payment, or after the membership centre was closed: the points may arrive
 * late, and the user may still be paying on the phone.
 */
export function refreshAfterPayment(credit: StoreApi<CreditState>): void {
  for (const seconds of REFRESH_DELAYS)
    setTimeout(() => void credit.getState().refreshCredit(), seconds * 1000);
}
