import { createContext, useContext, useEffect, useRef } from 'react';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { pause } from '@/platform/pause';
import { useAuthContext } from './AuthProvider';

/** The delay after a failed load doubles with each attempt, up to the maximum. */
const FIRST_RETRY_MS = 15_000;
const MAX_RETRY_MS = 60_000;

/** Loads a store's data for the signed-in user. Resolves to false after a failure; it is then retried. */
export type AccountLoad = () => Promise<boolean>;
/**
 * Subscribes to events or other stores, also for guests, and returns the unsubscriber. `reload` runs the load
 * again if the user is signed in.
 */
export type AccountFollow = (reload: () => void) => () => void;

const loadNothing: AccountLoad = () => Promise.resolve(true);
const followNothing: AccountFollow = () => () => undefined;

/** If true, the stores inside keep their initial state: they neither load nor subscribe. */
export const InactiveStores = createContext(false);

/**
 * Runs `load` when the user signs in or a lost session is restored. A failed load is retried after a delay,
 * and at once when the connection or the user returns. Never loads for guests, because the request would ask
 * them to sign in.
 */
export function useAccountLoad(givenLoad?: AccountLoad, givenFollow?: AccountFollow): void {
  const isInactive = useContext(InactiveStores);
  const load = (!isInactive && givenLoad) || loadNothing;
  const follow = (!isInactive && givenFollow) || followNothing;
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const reload = useRef<(() => void) | null>(null);

  useEffect(() => follow(() => reload.current?.()), [follow]);
  useEffect(() => {
    if (!isSignedIn) return;
    const loading = latestRun();
    /** Called when the user or the connection returns. */
    let retryAtOnce = () => {};
    async function loadUntilDone(): Promise<void> {
      const isCurrent = loading.start();
      let retryMs = FIRST_RETRY_MS;
      while (isCurrent()) {
        // Also for a return during the load, which may still fail for the earlier reason.
        const returned = new Promise<true>((resolve) => (retryAtOnce = () => resolve(true)));
        // A store's code is loaded on demand too, which fails without a connection.
        const isLoaded = await load().catch((error: unknown) => {
          console.error('an account load failed:', error);
          return false;
        });
        if (isLoaded) return;
        const hasReturned = await Promise.race([returned, pause(retryMs)]);
        retryMs = hasReturned ? FIRST_RETRY_MS : Math.min(2 * retryMs, MAX_RETRY_MS);
      }
    }
    reload.current = () => void loadUntilDone();
    reload.current();
    const stopListening = onReturn(() => retryAtOnce());
    return () => {
      loading.cancel();
      reload.current = null;
      stopListening();
    };
  }, [isSignedIn, load]);
}
