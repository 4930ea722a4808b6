import type { StoreApi } from 'zustand';
import { refreshAuthDataIfExpiring, type AuthContextValue, type AuthData } from '@/core/auth';
import { getEnvVar } from '@/core/settings';
import { showGlobalToast } from '@/design/theme';
import { CREDIT_MODAL_EMBEDDED_PATH } from '@/design/values/routes';
import { buildAuthenticatedWebUrl } from '@/navigation/authenticated-address';
import type { CreditState } from './store';

/** The session in a state that lasts for the page it is handed to; nothing when there is none any more. */
async function lastingSession(auth: AuthContextValue, now: () => AuthContextValue): Promise<AuthData | null> {
  if (!auth.isAuthenticated) return null;
  const session = await refreshAuthDataIfExpiring(auth.authData);
  // Whoever signed out meanwhile stays signed out.
  if (now().authData?.userId !== auth.authData?.userId || !now().isAuthenticated) return null;
  if (session && session !== auth.authData) await auth.setAuthData(session).catch(() => undefined);
  return session;
}

/** Shows the web site's membership page, signed in. */
export async function showMembershipPage(
  auth: StoreApi<AuthContextValue>,
  credit: StoreApi<CreditState>,
  show: (address: string) => void,
): Promise<void> {
  const session = await lastingSession(auth.getState(), auth.getState);
  if (!session) {
    showGlobalToast('登录态已失效，请重新登录', 'warning');
    return;
  }
  show(buildAuthenticatedWebUrl(session, CREDIT_MODAL_EMBEDDED_PATH, getEnvVar('DOMAIN', '')));
  // That page reads the balance for itself; ours stands beside it.
  void credit.getState().refreshCredit();
}

/** Seconds after the membership centre was left. */
const LATE_LOOKS = [0, 5, 15, 30, 60, 120, 300];

/** Whoever leaves the membership centre may still be paying on the phone: what that brings shows here all the same. */
export function awaitLatePayment(credit: StoreApi<CreditState>): void {
  for (const seconds of LATE_LOOKS) setTimeout(() => void credit.getState().refreshCredit(), seconds * 1000);
}
