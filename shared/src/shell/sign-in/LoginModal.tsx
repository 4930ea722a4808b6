import { Suspense, useEffect, useSyncExternalStore } from 'react';
import { useAuthContext } from '@/core/auth';
import { useAutoOpen } from '@/design/overlay';
import { lazyPart } from '@/platform/lazy-part';
import { useLoginGate } from '@/routing/login-gate';
import { subscribeRoute, useCurrentRoutePath } from '@/routing/navigation';
import { isPublicPage } from '@/routing/router';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { useWechatCallback } from './web-handoff/useWechatCallback';

// Loaded on demand, as most users are already signed in.
const LoginDialog = lazyPart(async () => (await import('./modal/LoginDialog')).LoginDialog);

/** Whether a guest has seen the dialog since the page was loaded; it then no longer opens automatically. */
let guestLoginAutoOpenedThisPageLoad = false;

const mayOpenOn = (path: string): boolean =>
  path !== '' &&
  path !== '/' &&
  path !== '/knowledge-base' &&
  !path.startsWith('/knowledge-base/') &&
  !isPublicPage(path);

/** Whether to ask a guest to sign in now: once per page load, and not while they are typing. */
function useShouldAskGuest(mayAsk: boolean, isOpen: boolean): boolean {
  const shouldAsk = mayAsk && !isOpen && !guestLoginAutoOpenedThisPageLoad;
  const isDue = useAutoOpen(shouldAsk, LoginDialog.preload);
  useEffect(() => {
    // A guest who closes a dialog that a page has opened is not asked again either.
    if (isDue || (mayAsk && isOpen)) guestLoginAutoOpenedThisPageLoad = true;
  }, [isDue, isOpen, mayAsk]);
  return isDue;
}

/** The sign-in dialog over the business screens, visible while the login gate is open. */
export function LoginModal() {
  const path = useCurrentRoutePath();
  const isSharing = useSyncExternalStore(subscribeRoute, isStandaloneSharingRoute);
  const isOpen = useLoginGate((state) => state.isOpen);
  const openLogin = useLoginGate((state) => state.openLogin);
  const closeLogin = useLoginGate((state) => state.closeLogin);
  const isGuest = useAuthContext((state) => !state.loading && !state.isAuthenticated);

  useWechatCallback(!isSharing);
  const isDue = useShouldAskGuest(isGuest && !isSharing && mayOpenOn(path), isOpen);
  useEffect(() => {
    if (isDue) openLogin();
  }, [isDue, openLogin]);
  useEffect(() => {
    if (isSharing && isOpen) closeLogin();
  }, [closeLogin, isOpen, isSharing]);

  return isOpen && !isSharing ? (
    <Suspense fallback={null}>
      <LoginDialog />
    </Suspense>
  ) : null;
}
