import { setUnauthorizedHandler } from '@/core/http';
import { getGlobalAuthTokenStorage, shouldSuppressUnauthorizedRedirect } from '@/core/session';
import { runAfterTyping } from '@/design/overlay';
import { isWebAndDesktop } from '@/platform/platform';
import { isLoginDeclined, openLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { isPublicPage } from '@/routing/router';
import { isStandaloneSharingRoute } from '@/routing/web-path';

/**
 * Opens the sign-in dialog, unless the user has signed in meanwhile, declined, or opened a public page such as
 * the terms.
 */
async function askToSignIn(): Promise<void> {
  if (isLoginDeclined() || isPublicPage(navigation.getCurrentRoute())) return;
  if (!(await getGlobalAuthTokenStorage().checkAuthStatus())) openLoginGate();
}

/** Asks the user to sign in. The page stays open behind the dialog. */
function handleSessionLoss(): void {
  if (shouldSuppressUnauthorizedRedirect()) {
    console.warn('[navigation] Suppressed unauthorized redirect during auth hydration');
    return;
  }
  if (isWebAndDesktop() && !isStandaloneSharingRoute()) runAfterTyping(() => void askToSignIn());
}

/** Called once, when the client starts. */
export const registerSessionLossHandler = (): void => setUnauthorizedHandler(handleSessionLoss);
