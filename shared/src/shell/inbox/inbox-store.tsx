/*
 * Gives the screens below it one inbox store and keeps that store fresh by polling. Sign-in, the
 * number of watching screens and the current route decide whether and how often it polls; a change
 * in what they yield runs the effect again, which clears the old timer before it sets a new one.
 */
import { useEffect, useState, type ReactNode } from 'react';
import { useStore } from 'zustand';
import { useAuthContext, useAuthStore } from '@/core/auth';
import { createStoreContext } from '@/platform/store-context';
import { useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { createInboxStore, type InboxState } from './create-inbox-store';

export const POLL_IDLE_MS = 15_000;
export const POLL_OPEN_MS = 5000;

/**
 * The added slash keeps out a route that merely begins with the same letters.
 */
export const isInboxRoute = (path: string): boolean =>
  path === ROUTES.INBOX || path.startsWith(`${ROUTES.INBOX}/`);

const context = createStoreContext<InboxState>('useInboxContext must be used within InboxProvider');
export const useInboxContext = context.useContext;

/** Asks for news as long as somebody is signed in and a screen watches, more often while the messages are open. */
export function InboxProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  const [store] = useState(() => createInboxStore(auth));
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isWatched = useStore(store, (state) => state.watchers > 0);
  const isOpen = isInboxRoute(useCurrentRoutePath());
  useEffect(() => {
    const { refresh } = store.getState();
    // Signed out, the effect goes on to a single refresh, which requests nothing and resets the
    // store, and sets no timer.
    if (isSignedIn && !isWatched) return;
    void refresh();
    if (!isSignedIn) return;
    const timer = setInterval(() => void refresh(), isOpen ? POLL_OPEN_MS : POLL_IDLE_MS);
    return () => clearInterval(timer);
  }, [store, isSignedIn, isWatched, isOpen]);
  return <context.Provider store={store}>{children}</context.Provider>;
}
