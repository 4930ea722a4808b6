import { Suspense, useEffect, useSyncExternalStore } from 'react';
import { useAuthContext } from '@/core/auth';
import { useAutoOpen } from '@/design/overlay';
import { lazyPart } from '@/platform/lazy-part';
import { useLoginGate } from '@/routing/login-gate';
import { subscribeRoute, useCurrentRoutePath } from '@/routing/navigation';
import { isPublicPage } from '@/routing/router';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { useWechatCallback } from './web-handoff/useWechatCallback';

// Most starts have a session: they never load it.
const LoginDialog = lazyPart(async () => (await import('./modal/LoginDialog')).LoginDialog);

/** Whether a guest has been asked to sign in since the page was loaded: once is enough. */
let guestLoginAutoOpenedThisPageLoad = false;

const mayAskOn = (path: string): boolean =>
  path !== '' &&
  path !== '/' &&
  path !== '/knowledge-base' &&
  !path.startsWith('/knowledge-base/') &&
  !isPublicPage(path);

/** Whether to ask a guest now: once, and not in the middle of a first question. */
function useGuestIsDue(mayAsk: boolean, isOpen: boolean): boolean {
  const isWanted = mayAsk && !isOpen && !guestLoginAutoOpenedThisPageLoad;
  const isDue = useAutoOpen(isWanted, LoginDialog.preload);
  useEffect(() => {
    // Whoever opened the gate already may have said where to go afterwards.
    if (isDue || (mayAsk && isOpen)) guestLoginAutoOpenedThisPageLoad = true;
  }, [isDue, isOpen, mayAsk]);
  return isDue;
}

/** The sign-in dialog over every business screen; shown while the login gate is open. */
export function LoginModal() {
  const path = useCurrentRoutePath();
  const isSharing = useSyncExternalStore(subscribeRoute, isStandaloneSharingRoute);
  const isOpen = useLoginGate((state) => state.isOpen);
  const openLogin = useLoginGate((state) => state.openLogin);
  const closeLogin = useLoginGate((state) => state.closeLogin);
  const isGuest = useAuthContext((state) => !state.loading && !state.isAuthenticated);

  useWechatCallback(!isSharing);
  const isDue = useGuestIsDue(isGuest && !isSharing && mayAskOn(path), isOpen);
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
