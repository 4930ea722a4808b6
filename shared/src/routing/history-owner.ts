import type { AuthStore } from '@/core/auth';
import { currentSession } from '@/core/session/current-session';
import { isRecord } from '@/platform/is-record';
import { navigation } from './navigation';
import { AUTH_CONFIG } from './paths';
import { isPublicPage } from './router';

/** Owns an entry that nobody may see again. */
const NOBODY = '';

const readOwner = (): unknown => {
  const state: unknown = window.history.state;
  return isRecord(state) ? state['owner'] : undefined;
};
const writeOwner = (owner: string | undefined): void =>
  window.history.replaceState({ ...window.history.state, owner }, '');

/** Whether the browser has loaded the page by going back or forward. */
function isLoadedFromHistory(): boolean {
  const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return load?.type === 'back_forward';
}

/**
 * Ends the window's history when its user signs out or changes. A browser's entries cannot be deleted, and their addresses contain
 * searches and names. So each entry stores the id of the user who has seen it, and going back to it leads everybody else to the start
 * page. An address that is opened anew belongs to whoever is signed in then, and the current page to whoever signs in. Call it before
 * the first screen is rendered. Returns the function to stop.
 */
export function protectHistory(auth: AuthStore): () => void {
  function check(): void {
    const { authData, loading } = auth.getState();
    const [user, owner] = [authData?.userId, readOwner()];
    const isUnknown = loading && !user;
    if (isUnknown || owner === user) return;
    if (owner === undefined) writeOwner(user);
    else if (!isPublicPage(navigation.getCurrentRoute()))
      navigation.navigate(AUTH_CONFIG.redirectAfterLogin, { replace: true, params: {} });
  }

  if (readOwner() !== NOBODY && !isLoadedFromHistory()) writeOwner(undefined);
  const unsubscribe = auth.subscribe(({ authData, loading }) => {
    // Another window has changed the user. This one reloads, although nobody has asked for its page again.
    if (currentSession().hasEnded) writeOwner(NOBODY);
    else if (authData && !loading) writeOwner(authData.userId);
    else check();
  });
  // Before the screens read the address.
  window.addEventListener('popstate', check, { capture: true });
  return () => {
    unsubscribe();
    window.removeEventListener('popstate', check, { capture: true });
  };
}
