import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { textMerger } from '@/core/storage/merge-drafts';
import { persistDrafts, type PersistedDrafts } from '@/core/storage/persist-drafts';
import { withoutSentSuffix, draftKey, prependText, withDraft } from './drafts';
import type { NavigationContextValue } from './navigation-state';

const GUEST = 'guest';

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

  function startFor(next: string): void {
    owner = next;
    // Removes the guest's drafts from the guest's storage.
    persisted?.stop();
    persisted = persistDrafts<string>({
      prefix: `${next}_`,
      isPermanent: true,
      isPerWindow: next === GUEST,
      merger: textMerger,
      restore: (found) =>
        setState(({ drafts, selectedConversation }) => {
          let all = drafts;
          // In key order, a sent text comes after the draft of its chat. It is put in front of it.
          for (const [key, text] of Object.entries(found)) {
            const chatKey = withoutSentSuffix(key);
            all = withDraft(all, chatKey, prependText(text, all[chatKey] ?? ''));
          }
          return { drafts: all, chatInput: all[draftKey(selectedConversation)] ?? '' };
        }),
      read: () => (owner === next ? getState().drafts : {}),
      subscribe: (onChange) =>
        subscribe(({ drafts }, before) => {
          if (drafts !== before.drafts) onChange();
        }),
      onRemoteChange(chat, text = '') {
        const { drafts, selectedConversation } = getState();
        // Drafts that only the other window has stay there.
        if (!drafts[chat]) return;
        const isOpen = draftKey(selectedConversation) === chat;
        setState({ drafts: withDraft(drafts, chat, text), ...(isOpen && { chatInput: text }) });
      },
    });
  }
  function onAuthChange({ loading, authData }: AuthContextValue): void {
    const user = authData?.userId ?? GUEST;
    // Another user gets a new store, so only guests can change into a user here.
    if (!loading && user !== owner && (owner === null || owner === GUEST)) startFor(user);
  }
  const unsubscribe = auth.subscribe(onAuthChange);
  onAuthChange(auth.getState());
  return () => {
    unsubscribe();
    persisted?.stop();
  };
}
