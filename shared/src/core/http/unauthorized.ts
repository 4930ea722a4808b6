import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { shouldSuppressUnauthorizedRedirect } from '../session/session-flags';

type UnauthorizedHandler = () => Promise<void> | void;

let handler: UnauthorizedHandler | undefined;

/** Sets what happens when the session is lost; called by the navigation shell. */
export const setUnauthorizedHandler = (next: UnauthorizedHandler): void => {
  handler = next;
};

/** Removes the stored session, unless a usable one was stored meanwhile; returns whether it did. */
const clearTokenStorage = (refusedToken?: string): Promise<boolean> =>
  getGlobalAuthTokenStorage().endLostSession(refusedToken);

/**
 * Ends the session with the refused token. Without a token, no request was sent because the session is
 * unusable.
 */
export async function handleLostSession(refusedToken?: string): Promise<void> {
  if (shouldSuppressUnauthorizedRedirect()) return;
  if (await clearTokenStorage(refusedToken)) await handler?.();
}
