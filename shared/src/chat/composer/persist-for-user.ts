import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { draftKey } from '@/navigation/drafts';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import { afterFirstScreen, retryUntilLoaded } from '@/platform/later-part';
import { setReferencedFiles, takeTransferredFiles } from '@/conversation/library/file-reference-draft';
import type { DraftStores } from './draft';

/**
 * By the page's chat store: ends the previous composer. Nothing else does after a page without the user's stores, such as the 404
 * page.
 */
const endPrevious = new WeakMap<DraftStores['chat'], () => void>();

/**
 * Persists a user's attachments on the device. Companies and library files are in stores of the page, and are removed from there
 * when that user signs out or another signs in. Returns a signal for that moment.
 */
export function persistForUser(stores: DraftStores, auth: StoreApi<AuthContextValue>): AbortSignal {
  endPrevious.get(stores.chat)?.();
  const end = new AbortController();
  const { signal } = end;
  endPrevious.set(stores.chat, () => {
    end.abort();
    const { composerQuotes, setComposerQuotes } = stores.chat.getState();
    // They would appear in the chat that the new composer opens first.
    if (composerQuotes.length) setComposerQuotes([]);
  });

  let owner: string | undefined;
  function start(userId: string): void {
    owner = userId;
    const chatKey = draftKey(stores.navigation.getState().selectedConversation);
    // The library files in session storage may be another user's. This user's own are read from the device.
    setReferencedFiles(takeTransferredFiles(chatKey));
    afterFirstScreen(async () => {
      const { persistAttachments } = await retryUntilLoaded(() => import('./persist-attachments'));
      if (!signal.aborted) signal.addEventListener('abort', persistAttachments(stores, userId));
    });
  }
  function clear(): void {
    stores.chat.getState().abandonUnsent();
    // Before both are removed, because this stores them.
    end.abort();
    setReferencedFiles([]);
    stores.chat.getState().clearComposerDraft();
  }
  const followUser = ({ authData }: AuthContextValue) => {
    if (!authData) return;
    if (owner === undefined) start(authData.userId);
    else if (authData.userId !== owner) clear();
  };
  followUser(auth.getState());
  signal.addEventListener('abort', auth.subscribe(followUser));
  signal.addEventListener('abort', subscribeCrossPlatformEvents({ 'chat:composerEnding': clear }));
  return signal;
}
