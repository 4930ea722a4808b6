import { clearTokenStorage, setUnauthorizedHandler } from '@/core/http';
import { shouldSuppressUnauthorizedRedirect } from '@/core/session';
import { isWebAndDesktop } from '@/platform/platform';
import { openLoginGate } from '@/routing/login-gate';
import { isStandaloneSharingRoute } from '@/routing/web-path';

/** The page stays as it is; the user signs in over it and goes on. */
async function handleSessionLoss(): Promise<void> {
  if (shouldSuppressUnauthorizedRedirect()) {
    console.warn('[navigation] Suppressed unauthorized redirect during auth hydration');
    return;
  }
  await clearTokenStorage();
  if (isWebAndDesktop() && !isStandaloneSharingRoute()) openLoginGate();
}

/** Called once, when the client starts. */
export const registerSessionLossHandler = (): void => setUnauthorizedHandler(handleSessionLoss);
