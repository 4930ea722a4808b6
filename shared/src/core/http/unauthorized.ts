import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { shouldSuppressUnauthorizedRedirect } from '../session/session-flags';

export type UnauthorizedHandler = () => Promise<void> | void;

let handler: UnauthorizedHandler | undefined;

/** The navigation shell says here what a lost session leads to. */
export const setUnauthorizedHandler = (next: UnauthorizedHandler): void => {
  handler = next;
};

/** Takes away a session that can no longer be used; a usable one that has been stored meanwhile stays. */
export async function clearTokenStorage(): Promise<void> {
  await getGlobalAuthTokenStorage().endLostSession();
}

/** `refusedToken` is the token of the request that the service turned down; without one, nothing was sent. */
export async function handleLostSession(refusedToken?: string): Promise<void> {
  if (shouldSuppressUnauthorizedRedirect()) return;
  if (await getGlobalAuthTokenStorage().endLostSession(refusedToken)) await handler?.();
}
