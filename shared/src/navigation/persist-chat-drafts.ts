import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { textMerger } from '@/core/storage/merge-drafts';
import { holdLock, untilReleased } from '@/platform/window-locks';
import { persistDrafts, type PersistedDrafts } from '@/core/storage/persist-drafts';
import { withoutSentSuffix, draftKey, prependText, withDraft, type Drafts } from './drafts';
import type { NavigationContextValue } from './navigation-state';

const GUEST = 'guest';
/** Held while a first message is being sent: other windows then leave its text to this one. */
const SENDING = 'sw.first-message';
/** The device's copy follows with a delay. */
const WRITTEN_MS = 1000;

/**
 * Persists the drafts of chats per user and restores them after a restart; returns a function to stop. A
 * guest's drafts are stored in the window until the user signs in, and then belong to that user.
 */
export function persistChatDrafts(
  { getState, setState, subscribe }: StoreApi<NavigationContextValue>,
  auth: StoreApi<AuthContextValue>,
): () => void {
  let owner: string | null = null;
  let persisted: PersistedDrafts<string> | undefined;
  let release: (() => void) | undefined;

  const changeDrafts = (change: (drafts: Drafts) => Drafts) =>
    setState(({ drafts, selectedConversation }) => {
      const changed = change(drafts);
      return { drafts: changed, chatInput: changed[draftKey(selectedConversation)] ?? '' };
    });
  function lockWhileSending({ creatingNewChat }: NavigationContextValue): void {
    if (creatingNewChat) release ??= holdLock(SENDING);
    else if (release) {
      setTimeout(release, WRITTEN_MS);
      release = undefined;
    }
  }
  /** Puts sent texts in front of the drafts of their chats, unless the window that is sending them still does so. */
  async function takeSentTexts(keys: readonly string[]): Promise<void> {
    await untilReleased(SENDING);
    changeDrafts((drafts) => {
      let all = drafts;
      for (const key of keys) {
        const chatKey = withoutSentSuffix(key);
        const text = drafts[key];
        if (text && chatKey !== key)
          all = withDraft(withDraft(all, key, ''), chatKey, prependText(text, all[chatKey] ?? ''));
      }
      return all;
    });
  }
  function startFor(next: string): void {
    owner = next;
    // Removes the guest's drafts from the guest's storage.
    persisted?.stop();
    persisted = persistDrafts<string>({
      prefix: `${next}_`,
      isPerWindow: next === GUEST,
      merger: textMerger,
      restore(found) {
        changeDrafts((drafts) => {
          let all = drafts;
          for (const [key, text] of Object.entries(found))
            all = withDraft(all, key, prependText(text, all[key] ?? ''));
          return all;
        });
        void takeSentTexts(Object.keys(found));
      },
      read: () => (owner === next ? getState().drafts : {}),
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
  }
  function onAuthChange({ loading, authData }: AuthContextValue): void {
    const user = authData?.userId ?? GUEST;
    // Another user gets a new store, so only guests can change into a user here.
    if (!loading && user !== owner && (owner === null || owner === GUEST)) startFor(user);
  }
  const stops = [auth.subscribe(onAuthChange), subscribe(lockWhileSending)];
  onAuthChange(auth.getState());
  lockWhileSending(getState());
  return () => {
    stops.forEach((stop) => stop());
    persisted?.stop();
    persisted = undefined;
    owner = '';
    release?.();
  };
}
