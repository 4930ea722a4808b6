import { useEffect } from 'react';
import { useAuthContext } from './AuthProvider';

/**
 * Loads what a store holds of the signed-in user: when they sign in, when a lost session has come back, and, after a
 * load that answered false, when the connection returns. Never for guests: a request would ask them to sign in.
 */
export function useAccountLoad(load: () => Promise<boolean>): void {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  useEffect(() => {
    if (!isSignedIn) return;
    let failed = false;
    const run = async () => {
      failed = !(await load());
    };
    const again = () => {
      if (failed) void run();
    };
    void run();
    window.addEventListener('online', again);
    return () => window.removeEventListener('online', again);
  }, [isSignedIn, load]);
}
