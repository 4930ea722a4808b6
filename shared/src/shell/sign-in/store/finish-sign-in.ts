import { recordWebsiteAccount, type AuthContextValue, type AuthData } from '@/core/auth';
import {
  clearDeviceInfoCache,
  runPrivacyConsentAcceptedListeners,
  setPrivacyConsentAccepted,
} from '@/core/http';
import { getScreenInfo } from '@/design/theme';
import { closeLoginGate, consumeLoginRedirectTo, isLoginGateOpen } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { normalizeWebRoutePath } from '@/routing/web-path';
import { isLoginFlowRoute } from '../../frame/business-routes';

/** Time for the session to reach every store before the page under the gate is used. */
const SETTLE_MS = 500;
const MOVE_ON_MS = 600;
const wait = (milliseconds: number) => new Promise<void>((done) => setTimeout(done, milliseconds));

export const isPhoneWidePage = (): boolean =>
  getScreenInfo(window.innerWidth, window.innerHeight).isMobileWeb;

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
  await wait(SETTLE_MS);
}

/** Closes the gate and goes where the user wanted to go; `isOver` says that they have left meanwhile. */
export async function moveOn(isOver: () => boolean): Promise<void> {
  await wait(MOVE_ON_MS);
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
  } else if (!wasOpen && isPhoneWidePage() && isLoginFlowRoute(navigation.getCurrentRoute()))
    navigation.navigate('/chat');
}
