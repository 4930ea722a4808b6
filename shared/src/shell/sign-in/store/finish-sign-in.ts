import { pause } from '@/platform/pause';
import { recordWebsiteAccount, type AuthContextValue, type AuthData } from '@/core/auth';
import {
  clearDeviceInfoCache,
  runPrivacyConsentAcceptedListeners,
  setPrivacyConsentAccepted,
} from '@/core/http';
import { closeLoginGate, consumeLoginRedirectTo, isLoginGateOpen } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { normalizeWebRoutePath } from '@/routing/web-path';

/** Gives the session time to reach all stores before the page behind the login gate is used. */
const SETTLE_MS = 500;
const CONTINUE_DELAY_MS = 600;

/** The forms of phone-wide pages. Unlike the sign-in page they do not redirect by themselves. */
const FORMS: readonly string[] = [ROUTES.LOGIN_FORM, ROUTES.OTP_CODE];

export async function storeSession(
  setAuthData: AuthContextValue['setAuthData'],
  session: AuthData,
  agreedToTerms: boolean,
): Promise<void> {
  try {
    await setAuthData(session);
  } catch (error) {
    console.error('Failed to set auth storage:', error);
    throw error;
  }
  recordWebsiteAccount(session, 'login_success');
  if (agreedToTerms) {
    await setPrivacyConsentAccepted();
    clearDeviceInfoCache();
    await runPrivacyConsentAcceptedListeners();
  }
  await pause(SETTLE_MS);
}

/**
 * Closes the login gate and opens the page that the user has requested, unless `hasLeft` reports that they have
 * left the sign-in.
 * @param route where they have signed in. Its page may replace the address as soon as there is a session.
 */
export async function continueAfterSignIn(hasLeft: () => boolean, route: string): Promise<void> {
  await pause(CONTINUE_DELAY_MS);
  if (hasLeft()) return;
  const wasOpen = isLoginGateOpen();
  // Read first, as closing clears the target.
  const target = consumeLoginRedirectTo();
  closeLoginGate();
  if (target) {
    // Stays on the same page, as navigating to it again would lose the query in its address.
    if (normalizeWebRoutePath(target) !== route) navigation.navigate(target, { replace: true });
    // If the gate was already closed, only the forms need a redirect.
  } else if (!wasOpen && FORMS.includes(navigation.getCurrentRoute())) navigation.navigate('/chat');
}
