import { clearTokenStorage, setUnauthorizedHandler } from '@/core/http';
import { getGlobalAuthTokenStorage, shouldSuppressUnauthorizedRedirect } from '@/core/session';
import { runAfterTyping } from '@/design/overlay';
import { isWebAndDesktop } from '@/platform/platform';
import { isLoginDeclined, openLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { isPublicPage } from '@/routing/router';
import { isStandaloneSharingRoute } from '@/routing/web-path';

/** The user may have tried to send meanwhile, and signed in for that; or have gone on to the terms. */
async function askToSignIn(): Promise<void> {
  if (isLoginDeclined() || isPublicPage(navigation.getCurrentRoute())) return;
  if (!(await getGlobalAuthTokenStorage().checkAuthStatus())) openLoginGate();
}

/** The page stays as it is; the user signs in over it and goes on. */
async function handleSessionLoss(): Promise<void> {
  if (shouldSuppressUnauthorizedRedirect()) {
    console.warn('[navigation] Suppressed unauthorized redirect during auth hydration');
    return;
  }
  await clearTokenStorage();
  if (isWebAndDesktop() && !isStandaloneSharingRoute()) runAfterTyping(() => void askToSignIn());
}

/** Called once, when the client starts. */
export const registerSessionLossHandler = (): void => setUnauthorizedHandler(handleSessionLoss);
