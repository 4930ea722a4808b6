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

/** Time for the session to reach every store before the page under the gate is used. */
const SETTLE_MS = 500;
const MOVE_ON_MS = 600;

/** The pages for phones, which may have been turned since. The sign-in page itself knows where to go. */
const FORMS: readonly string[] = [ROUTES.LOGIN_FORM, ROUTES.OTP_CODE];

export async function keepSession(
  setAuthData: AuthContextValue['setAuthData'],
  session: AuthData,
  agreedToTerms: boolean,
): Promise<void> {
  try {
    await setAuthData(session);
  } catch (failure) {
    console.error('Failed to set auth storage:', failure);
    throw failure;
  }
  recordWebsiteAccount(session, 'login_success');
  if (agreedToTerms) {
    await setPrivacyConsentAccepted();
    clearDeviceInfoCache();
    await runPrivacyConsentAcceptedListeners();
  }
  await pause(SETTLE_MS);
}

/** Closes the gate and goes where the user wanted to go; `isOver` says that they have left meanwhile. */
export async function moveOn(isOver: () => boolean): Promise<void> {
  await pause(MOVE_ON_MS);
  if (isOver()) return;
  const wasOpen = isLoginGateOpen();
  // Closing forgets the target.
  const target = consumeLoginRedirectTo();
  closeLoginGate();
  if (target) {
    // The target has no query: going to the page that is already there would lose the one in its address.
    if (normalizeWebRoutePath(target) !== navigation.getCurrentRoute())
      navigation.navigate(target, { replace: true });
    // Whoever has closed the gate before the answer came is somewhere else by now.
  } else if (!wasOpen && FORMS.includes(navigation.getCurrentRoute())) navigation.navigate('/chat');
}
