import { createAuthStore, type AuthStore } from '@/core/auth';
import { navigation } from '@/routing/navigation';
import { getGlobalRouter } from '@/routing/router';
import { hasArrivingSession } from '@/shell/sign-in/web-handoff/arriving-session';
// Most starts open with the chat: it comes with the client's own files, any other screen when its address is opened.
import '@/chat/window/ChatPage';
import { redirectOf } from './redirect-of';

/** A session that is still on its way then, from another page or a slow disk, is drawn when it comes. */
const LONGEST_WAIT_MS = 500;

/**
 * Brings together what the first screen shows, so that one render draws it as it stays: no passing sign that it loads,
 * no signed-in user seen as a guest.
 */
export async function prepareFirstScreen(): Promise<AuthStore> {
  const auth = createAuthStore();
  const redirect = hasArrivingSession() ? null : redirectOf(navigation.getCurrentRoute());
  if (redirect) navigation.navigate(redirect, { replace: true });
  const screen = getGlobalRouter()?.getRouteConfig(navigation.getCurrentRoute())?.preload?.();
  await Promise.race([
    Promise.allSettled([screen, auth.read()]),
    new Promise((done) => setTimeout(done, LONGEST_WAIT_MS)),
  ]);
  return auth;
}
