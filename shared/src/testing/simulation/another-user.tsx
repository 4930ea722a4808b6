import { vi } from 'vitest';
import type { StoreApi } from 'zustand';
import type { AccountName } from '../../../../service/account/seed';
import { useAuthStore } from '@/core/auth';
import type { AuthContextValue } from '@/core/auth/auth-store';
import { Toast } from '@/platform/toast';

const TOKEN = 'sw.auth.access_token';
const STAY_MS = 15_000;
/** What the client sends by itself for whoever signs in. */
const BY_ITSELF = /\/(?:events?|track\w*|feedbacks\/product\/\w+|notify-messages\/\w+)\b/;

interface Options {
  signIn: (name: AccountName) => void;
  /** What the first user has typed or looked at. */
  words: () => readonly string[];
  /** Returns the state of the screen beside the document, such as the text of a store without markup. */
  look?: () => string;
}

const shownText = (): string =>
  [
    document.body.textContent,
    ...[...document.querySelectorAll<HTMLInputElement>('input, textarea')].map(({ value }) => value),
    JSON.stringify(Toast.getState().visible ? Toast.getState().message : ''),
  ].join('\n');

/**
 * Another user of the same device. Render `Watch` among the client's stores. `uses` signs the first user out, in the middle of
 * whatever he does, and in again after a while.
 */
export function anotherUser({ signIn, words, look = () => '' }: Options) {
  let watched: StoreApi<AuthContextValue> | undefined;
  const problems: string[] = [];

  const replaceUser = async (auth: StoreApi<AuthContextValue>, name: AccountName) => {
    await auth.getState().clearAuthData();
    signIn(name);
    await auth.getState().checkAuthStatus();
  };

  return {
    problems,
    Watch(): null {
      watched = useAuthStore();
      return null;
    },
    /** The first user signs out, in the middle of whatever he does, and in again at once. */
    async signsOutAndIn(auth = watched): Promise<void> {
      if (!auth) throw new Error('Render `Watch`');
      await replaceUser(auth, 'complete');
    },
    /** @param onUser called when a user has signed in, for screens whose stores are not recreated by `AccountScope` */
    async uses(auth = watched, onUser: () => void | Promise<void> = () => {}): Promise<void> {
      if (!auth) throw new Error('Render `Watch`');
      const { fetch } = globalThis;
      Toast.hide();
      await replaceUser(auth, 'password');
      await onUser();
      const own = `Bearer ${localStorage.getItem(TOKEN)}`;
      globalThis.fetch = (input, init) => {
        const path = (input instanceof Request ? input.url : String(input)).split('?')[0] ?? '';
        const isOwn = new Headers(init?.headers).get('Authorization') === own;
        if (isOwn && (init?.method ?? 'GET') !== 'GET' && !BY_ITSELF.test(path))
          problems.push(`in another user's name: ${init?.method} ${path}`);
        return fetch(input, init);
      };
      for (let passed = 0; passed < STAY_MS; passed += 3000) {
        await vi.advanceTimersByTimeAsync(3000);
        const seen = `${shownText()}\n${look()}`;
        const word = words().find((other) => seen.includes(other));
        if (word) problems.push(`another user sees: ${word}`);
      }
      globalThis.fetch = fetch;
      await replaceUser(auth, 'complete');
      await onUser();
      await vi.advanceTimersByTimeAsync(1000);
    },
  };
}
