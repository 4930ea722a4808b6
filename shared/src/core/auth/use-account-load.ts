import { createContext, useContext, useEffect, useRef } from 'react';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { useAuthContext } from './AuthProvider';

/** After a failed load; each further wait is twice as long, up to the longest. */
const FIRST_RETRY_MS = 15_000;
const LONGEST_RETRY_MS = 60_000;

/** Reads what a store holds of the signed-in user. False: it failed, try again later. */
export type AccountLoad = () => Promise<boolean>;
/**
 * Listens to events or other stores, signed in or not; gives the way to stop. `reload` runs the load again at once,
 * if somebody is signed in.
 */
export type AccountFollow = (reload: () => void) => () => void;

const loadNothing: AccountLoad = () => Promise.resolve(true);
const followNothing: AccountFollow = () => () => undefined;

/** True where nobody reads the stores inside: they stay as they were made. */
export const InactiveStores = createContext(false);

/**
 * Loads when the user signs in, when a lost session has come back, and, after a load that answered false, from time to
 * time and at once when the connection or the user returns. Never for guests: a request would ask them to sign in.
 */
export function useAccountLoad(givenLoad?: AccountLoad, givenFollow?: AccountFollow): void {
  const isResting = useContext(InactiveStores);
  const load = (!isResting && givenLoad) || loadNothing;
  const follow = (!isResting && givenFollow) || followNothing;
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const reload = useRef<(() => void) | null>(null);

  useEffect(() => follow(() => reload.current?.()), [follow]);
  useEffect(() => {
    if (!isSignedIn) return;
    const nextRun = latestRun();
    let timer: ReturnType<typeof setTimeout> | undefined;
    /** The user or the connection came back while a load was under way, which may still fail for the old reason. */
    let hasReturned = false;
    const run = async (wait: number) => {
      clearTimeout(timer);
      timer = undefined;
      const isCurrent = nextRun();
      hasReturned = false;
      // The code of a store is fetched as well, and that fails without a connection.
      const isLoaded = await load().catch((failure: unknown) => {
        console.error('an account load failed:', failure);
        return false;
      });
      if (isLoaded || !isCurrent()) return;
      if (hasReturned) {
        begin();
        return;
      }
      timer = setTimeout(() => void run(Math.min(2 * wait, LONGEST_RETRY_MS)), wait);
    };
    const begin = () => void run(FIRST_RETRY_MS);
    const retryAtOnce = () => {
      if (timer === undefined) hasReturned = true;
      else begin();
    };
    reload.current = begin;
    begin();
    const stopLooking = onReturn(retryAtOnce);
    return () => {
      nextRun();
      clearTimeout(timer);
      reload.current = null;
      stopLooking();
    };
  }, [isSignedIn, load]);
}
