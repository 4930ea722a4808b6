import { createAuthStore, type AuthStore } from '@/core/auth';
import { protectHistory } from '@/routing/history-owner';
import { navigation } from '@/routing/navigation';
import { getGlobalRouter } from '@/routing/router';
import { hasArrivingSession } from '@/shell/sign-in/web-handoff/arriving-session';
// The chat is bundled, because most starts open it. Other screens are loaded when opened.
import '@/chat/window/ChatPage';
import { redirectOf } from './redirect-of';

/** A session that is read later, from another page or a slow disk, is rendered when it arrives. */
const MAX_WAIT_MS = 500;

/**
 * Loads the session and the code of the first screen, so that the first render is final: without a loading indicator,
 * and without showing a signed-in user as a guest.
 */
export async function prepareFirstScreen(): Promise<AuthStore> {
  const auth = createAuthStore();
  protectHistory(auth);
  const redirect = hasArrivingSession() ? null : redirectOf(navigation.getCurrentRoute());
  if (redirect) navigation.navigate(redirect, { replace: true });
  const screen = getGlobalRouter()?.getRouteConfig(navigation.getCurrentRoute())?.preload?.();
  await Promise.race([
    Promise.allSettled([screen, auth.read()]),
    new Promise((done) => setTimeout(done, MAX_WAIT_MS)),
  ]);
  return auth;
}
