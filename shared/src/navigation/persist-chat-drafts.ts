import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { textMerger } from '@/core/storage/merge-drafts';
import { holdLock, untilReleased } from '@/platform/window-locks';
import { persistDrafts, type PersistedDrafts } from '@/core/storage/persist-drafts';
import { withoutSentSuffix, draftKey, prependText, withDraft, type Drafts } from './drafts';
import type { NavigationContextValue } from './navigation-state';

type Store = StoreApi<NavigationContextValue>;

const GUEST = 'guest';
/** Held while a first message is being sent: other windows then leave its text to this one. */
const SENDING = 'sw.first-message';
/** The device's copy follows with a delay. */
const WRITTEN_MS = 1000;

function lockWhileSending({ getState, subscribe }: Store): () => void {
  let release: (() => void) | undefined;
  const follow = ({ creatingNewChat }: NavigationContextValue) => {
    if (creatingNewChat) release ??= holdLock(SENDING);
    else if (release) {
      setTimeout(release, WRITTEN_MS);
      release = undefined;
    }
  };
  follow(getState());
  const stop = subscribe(follow);
  return () => {
    stop();
    release?.();
  };
}

/** Puts a restored text in front of what was typed in its chat since. */
const withRestored = (drafts: Drafts, key: string, text: string): Drafts =>
  withDraft(drafts, key, prependText(text, drafts[key] ?? ''));

/**
 * Persists the drafts of chats per user and restores them after a restart; returns a function to stop. A
 * guest's drafts are stored in the window until the user signs in, and then belong to that user.
 */
export function persistChatDrafts(store: Store, auth: StoreApi<AuthContextValue>): () => void {
  const { getState, setState, subscribe } = store;
  let owner: string | undefined;
  let persisted: PersistedDrafts<string> | undefined;

  const changeDrafts = (change: (drafts: Drafts) => Drafts) =>
    setState(({ drafts, selectedConversation }) => {
      const changed = change(drafts);
      return { drafts: changed, chatInput: changed[draftKey(selectedConversation)] ?? '' };
    });
  /** Restores the texts that were being sent, unless a window is still doing so. */
  async function restoreSentTexts(keys: readonly string[]): Promise<void> {
    await untilReleased(SENDING);
    changeDrafts((drafts) => {
      let all = drafts;
      for (const key of keys) {
        const chatKey = withoutSentSuffix(key);
        const text = drafts[key];
        if (text && chatKey !== key) all = withRestored(withDraft(all, key, ''), chatKey, text);
      }
      return all;
    });
  }
  const persistFor = (user: string): PersistedDrafts<string> =>
    persistDrafts<string>({
      prefix: `${user}_`,
      isPerWindow: user === GUEST,
      merger: textMerger,
      restore(found) {
        changeDrafts((drafts) => {
          let all = drafts;
          for (const [key, text] of Object.entries(found)) all = withRestored(all, key, text);
          return all;
        });
        void restoreSentTexts(Object.keys(found));
      },
      // Empty for a guest who has signed in, which removes the drafts from the guest's storage.
      read: () => (owner === user ? getState().drafts : {}),
      subscribe: (onChange) =>
        subscribe(({ drafts }, before) => {
          if (drafts === before.drafts) return;
          onChange();
          // A window that opens now must not offer a text that has been sent.
          if (Object.keys(before.drafts).some((key) => !drafts[key]))
            queueMicrotask(() => persisted?.write());
        }),
      onRemoteChange(chat, text = '') {
        // Drafts that only the other window has stay there.
        if (getState().drafts[chat]) changeDrafts((drafts) => withDraft(drafts, chat, text));
      },
    });
  function followUser({ loading, authData }: AuthContextValue): void {
    const user = authData?.userId ?? GUEST;
    // Another user gets a new store, so only guests can change into a user here.
    const canChange = owner === undefined || owner === GUEST;
    if (loading || user === owner || !canChange) return;
    owner = user;
    persisted?.stop();
    persisted = persistFor(user);
  }
  followUser(auth.getState());
  const stops = [auth.subscribe(followUser), lockWhileSending(store)];
  return () => {
    persisted?.stop();
    persisted = undefined;
    stops.forEach((stop) => stop());
  };
}
