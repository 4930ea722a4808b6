import { useSyncExternalStore } from 'react';
import { setAuthSessionHydrating } from '@/core/auth';
import { isPureWeb } from '@/platform/platform';
import { AUTH_DATA_PARAM } from '@/routing/auth-guard';

/**
 * A session that arrives in the page's address, handed over by another page or by an identity provider. It leaves the
 * address at once, before anything can record it, and waits here until the sign-in page has dealt with it.
 */
let arrived: string | null = null;
const listeners = new Set<() => void>();
function publish(fragment: string | null): void {
  arrived = fragment;
  // A missing session is none that was lost while another one is on its way.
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
  // Comes before "hashchange", by which time the router would have taken the fragment for an unknown route.
  window.addEventListener('popstate', takeFromAddress);
}

export const endArrival = (): void => publish(null);

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};
export const hasArrivingSession = (): boolean => arrived !== null;
/** The fragment that carried a session, until the sign-in page is done with it. */
export const useArrivingSession = (): string | null => useSyncExternalStore(subscribe, () => arrived);
