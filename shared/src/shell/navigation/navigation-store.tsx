/*
 * Creates the navigation store for the business screens and ties it to the outside world. One
 * effect follows events, the address and the return of the connection; a second loads the user's
 * data after sign-in, except on a standalone sharing page. Screens below read the store through
 * the context.
 */
import { useEffect, useRef, useState, useSyncExternalStore, type ReactNode } from 'react';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { subscribeRoute } from '@/routing/navigation';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { createNavigationStore } from './create-navigation-store';
import { followAddress } from './follow-address';
import { followEvents } from './follow-events';
import { loadForUser, loadWhatFailed } from './load-for-user';
import { navigationContext } from './navigation-context';

export { useNavigationContext, type NavigationContextValue } from './navigation-context';

/** Lives as long as the business screens of one user. */
export function NavigationProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  // The initialiser runs once per mount, so re-rendering keeps the same store.
  const [store] = useState(() => createNavigationStore(auth));
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isSharing = useSyncExternalStore(subscribeRoute, isStandaloneSharingRoute);
  // Survives a sign-out while the provider stays mounted, so the next load counts as a return and
  // keeps the open chat.
  const wasLoaded = useRef(false);

  useEffect(() => {
    const stops = [followEvents(store), followAddress(store)];
    // Reads the state when the event fires; a snapshot taken earlier would not know what has
    // failed since.
    const online = () => loadWhatFailed(store.getState());
    window.addEventListener('online', online);
    return () => {
      for (const stop of stops) stop();
      window.removeEventListener('online', online);
      store.getState().clearAvatarBlobUrl();
    };
  }, [store]);
  useEffect(() => {
    if (!isSignedIn || isSharing) return;
    loadForUser(store.getState(), wasLoaded.current);
    wasLoaded.current = true;
  }, [store, isSignedIn, isSharing]);

  return <navigationContext.Provider store={store}>{children}</navigationContext.Provider>;
}
