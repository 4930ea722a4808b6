import { useEffect } from 'react';
import { useAuthContext } from './AuthProvider';

/** After a failed load; each further wait is twice as long. */
const FIRST_RETRY_MS = 15_000;

/**
 * Loads what a store holds of the signed-in user: when they sign in, when a lost session has come back, and, after a
 * load that answered false, from time to time and at once when the connection returns. Never for guests: a request
 * would ask them to sign in.
 */
export function useAccountLoad(load: () => Promise<boolean>): void {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  useEffect(() => {
    if (!isSignedIn) return;
    let isOver = false;
    let wait = FIRST_RETRY_MS;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const run = async () => {
      timer = undefined;
      if ((await load()) || isOver) return;
      timer = setTimeout(() => void run(), wait);
      wait *= 2;
    };
    const atOnce = () => {
      if (timer === undefined) return;
      clearTimeout(timer);
      void run();
    };
    void run();
    window.addEventListener('online', atOnce);
    return () => {
      isOver = true;
      clearTimeout(timer);
      window.removeEventListener('online', atOnce);
    };
  }, [isSignedIn, load]);
}
