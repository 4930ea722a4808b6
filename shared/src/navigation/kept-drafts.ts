import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { textMerger } from '@/core/storage/merge-drafts';
import { persistDrafts, type PersistedDrafts } from '@/core/storage/persist-drafts';
import { boxOf, draftKey, inFrontOf, withDraft } from './drafts';
import type { NavigationContextValue } from './navigation-state';

const GUEST = 'guest';

/**
 * Keeps what is typed on the device, under the id of the user who wrote it, and brings it back after a restart; gives
 * the way to stop. A guest's texts last as long as the window: until the way through a sign-in page is over. Who signs in takes
 * them along.
 */
export function keepDrafts(
  { getState, setState, subscribe }: StoreApi<NavigationContextValue>,
  auth: StoreApi<AuthContextValue>,
): () => void {
  let owner: string | null = null;
  let keeper: PersistedDrafts<string> | undefined;

  function begin(next: string): void {
    owner = next;
    // The guest's texts leave the guest's place.
    keeper?.stop();
    keeper = persistDrafts<string>({
      prefix: `${next}_`,
      isPermanent: true,
      isPerWindow: next === GUEST,
      merger: textMerger,
      restore: (found) =>
        setState(({ drafts, selectedConversation }) => {
          let all = drafts;
          // Sorted by key, a sent text comes after the box that it left, and goes in front of it.
          for (const [key, text] of Object.entries(found)) {
            const box = boxOf(key);
            all = withDraft(all, box, inFrontOf(text, all[box] ?? ''));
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
        // Another window's own question stays there.
        if (!drafts[chat]) return;
        const isOpen = draftKey(selectedConversation) === chat;
        setState({ drafts: withDraft(drafts, chat, text), ...(isOpen && { chatInput: text }) });
      },
    });
  }
  function follow({ loading, authData }: AuthContextValue): void {
    const user = authData?.userId ?? GUEST;
    // Whoever comes after a user gets a store of their own.
    if (!loading && user !== owner && (owner === null || owner === GUEST)) begin(user);
  }
  const unsubscribe = auth.subscribe(follow);
  follow(auth.getState());
  return () => {
    unsubscribe();
    keeper?.stop();
  };
}
