import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { shouldSuppressUnauthorizedRedirect } from '../session/session-flags';

type UnauthorizedHandler = () => Promise<void> | void;

let handler: UnauthorizedHandler | undefined;

/** Sets what happens when the session is lost; called by the navigation shell. */
export const setUnauthorizedHandler = (next: UnauthorizedHandler): void => {
  handler = next;
};

/**
 * Ends the session with the refused token. Without a token, no request was sent because the session is
 * unusable.
 */
export async function handleLostSession(refusedToken?: string): Promise<void> {
  if (shouldSuppressUnauthorizedRedirect()) return;
  if (await getGlobalAuthTokenStorage().endLostSession(refusedToken)) await handler?.();
}
