import type { StoreApi } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import { draftKey } from '@/navigation/drafts';
import { afterFirstScreen, retryUntilLoaded } from '@/platform/later-part';
import { setReferencedFiles, takeTransferredFiles } from '@/conversation/library/file-reference-draft';
import type { DraftStores } from './draft';

/** Stops the previous composer's persistence; it may still be active, because some pages have no composer. */
let stopPrevious: (() => void) | undefined;

/** Persists a user's attachments on the device and clears them when the user changes. */
export function persistForUser(stores: DraftStores, auth: StoreApi<AuthContextValue>): void {
  stopPrevious?.();
  let owner: string | undefined;
  let hasEnded = false;
  let stop: (() => void) | undefined;
  let stopWatchingTransfers: (() => void) | undefined;

  const getOpenChatKey = () => draftKey(stores.navigation.getState().selectedConversation);
  /** Adds library files that were transferred to the open chat. */
  function addTransferred(): void {
    const references = takeTransferredFiles(getOpenChatKey());
    if (references.length) stores.linkedItems.restore({ quotes: [], references }, getOpenChatKey());
  }
  function start(userId: string): void {
    owner = userId;
    // The references in session storage may be another user's. This user's own are read from the device
    // below.
    setReferencedFiles(takeTransferredFiles(getOpenChatKey()));
    stopWatchingTransfers = stores.navigation.subscribe(addTransferred);
    afterFirstScreen(async () => {
      const { persistAttachments } = await retryUntilLoaded(() => import('./persist-attachments'));
      if (hasEnded) return;
      stop = persistAttachments(stores, userId);
    });
  }
  function stopAll(): void {
    // Stopping stores the current state. After a logout, the attachments are already cleared.
    if (hasEnded) return;
    hasEnded = true;
    stop?.();
    stopWatchingTransfers?.();
    unsubscribe();
    window.removeEventListener('UzoLogout', clear, { capture: true });
  }
  function clear(): void {
    stopAll();
    setReferencedFiles([]);
  }
  const onAuthChange = ({ authData }: AuthContextValue) => {
    if (authData && owner === undefined) start(authData.userId);
    else if (authData && authData.userId !== owner) clear();
  };
  const unsubscribe = auth.subscribe(onAuthChange);
  // Captures the event, to run before other listeners clear the stores.
  window.addEventListener('UzoLogout', clear, { capture: true });
  stopPrevious = stopAll;
  onAuthChange(auth.getState());
}
