import type { AuthStore } from '@/core/auth';
import { randomUuid } from '@/core/random-id';
import { shouldSuppressUnauthorizedRedirect } from '@/core/session';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { isRecord } from '@/platform/is-record';
import { parseJsonObject } from '@/platform/json-object';
import { consumeLoginRedirectTo } from './login-gate';
import { navigation } from './navigation';
import { AUTH_CONFIG } from './paths';
import { isPublicPage } from './router';

const KEY = 'sw.history.owner';
const HYDRATING_CHECK_MS = 500;

/** Who uses this window, from one sign-out to the next. Stored, because a reload keeps the history. */
interface Owner {
  id: string;
  /** Missing for a guest, whose entries belong to the user as whom he signs in. */
  user?: string | undefined;
}

function readOwner(): Owner {
  const { id, user } = parseJsonObject(readItemSync('sessionStorage', KEY) ?? '') ?? {};
  return typeof id === 'string'
    ? { id, user: typeof user === 'string' ? user : undefined }
    : { id: randomUuid() };
}

const ownerOfEntry = (): unknown => {
  const state: unknown = window.history.state;
  return isRecord(state) ? state['owner'] : undefined;
};

/**
 * Ends the window's history when its user signs out or changes. A browser's entries cannot be deleted, and their addresses contain
 * searches and names. So each entry belongs to the owner who sees it first, and leads everybody else to the start page. Call it before
 * the first screen is rendered. Returns the function to stop.
 */
export function protectHistory(auth: AuthStore): () => void {
  let owner = readOwner();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function check(): void {
    clearTimeout(timer);
    const entryOwner = ownerOfEntry();
    if (entryOwner === owner.id) return;
    const mayBeTaken = entryOwner === undefined || isPublicPage(navigation.getCurrentRoute());
    if (!mayBeTaken) {
      consumeLoginRedirectTo();
      navigation.navigate(AUTH_CONFIG.redirectAfterLogin, { replace: true, params: { owner: owner.id } });
    } else if (shouldSuppressUnauthorizedRedirect()) {
      // The address may be a link that signs in another user.
      timer = setTimeout(check, HYDRATING_CHECK_MS);
    } else window.history.replaceState({ ...window.history.state, owner: owner.id }, '');
  }

  function setOwner(next: Owner): void {
    owner = next;
    writeItemSync('sessionStorage', KEY, JSON.stringify(owner));
    check();
  }

  const unsubscribe = auth.subscribe(({ authData }, before) => {
    const user = authData?.userId;
    if (user === before.authData?.userId) return;
    const isNext = !user || (owner.user !== undefined && owner.user !== user);
    setOwner({ id: isNext ? randomUuid() : owner.id, user });
  });
  // Before the screens read the address.
  window.addEventListener('popstate', check, { capture: true });
  setOwner(owner);
  return () => {
    clearTimeout(timer);
    unsubscribe();
    window.removeEventListener('popstate', check, { capture: true });
  };
}
