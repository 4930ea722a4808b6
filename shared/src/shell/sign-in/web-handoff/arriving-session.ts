import { useSyncExternalStore } from 'react';
import { setAuthSessionHydrating } from '@/core/auth';
import { isPureWeb } from '@/platform/platform';
import { AUTH_DATA_PARAM } from '@/routing/paths';

/**
 * A session passed in the page's address by another page or an identity provider. It is removed from the
 * address immediately, before anything can record it, and stored here until the sign-in page has processed it.
 */
let arrived: string | null = null;
const listeners = new Set<() => void>();
function publish(fragment: string | null): void {
  arrived = fragment;
  // While this session is processed, a missing session must not count as lost.
  setAuthSessionHydrating(fragment !== null);
  for (const listener of listeners) listener();
}

const carriesSession = (fragment: string): boolean =>
  fragment.includes(AUTH_DATA_PARAM) || (isPureWeb() && fragment.includes('access_token'));

function takeFromAddress(): void {
  const { hash, pathname, search } = window.location;
  if (!carriesSession(hash)) return;
  window.history.replaceState(window.history.state, '', pathname + search);
  publish(hash.slice(1));
}

/** Called once, when the client starts and before its routes listen to the address. */
export function receiveSessionsByAddress(): void {
  takeFromAddress();
  // Fires before "hashchange", when the router would treat the fragment as an unknown route.
  window.addEventListener('popstate', takeFromAddress);
}

export const clearArrivingSession = (): void => publish(null);

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};
export const hasArrivingSession = (): boolean => arrived !== null;
/** The fragment with a session, until the sign-in page has processed it. */
export const useArrivingSession = (): string | null => useSyncExternalStore(subscribe, () => arrived);
