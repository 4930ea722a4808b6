import type { StoreApi } from 'zustand/vanilla';
import type { AuthContextValue } from '@/core/auth';
import { draftKey } from '@/navigation/drafts';
import { afterFirstScreen, untilFetched } from '@/platform/later-part';
import { setReferencedFiles, takeTransferredFiles } from '@/conversation/library/file-reference-draft';
import type { DraftPlaces } from './draft';

/** Pages without a composer's stores lie between two of them: the former must not write on. */
let leaveFormer: (() => void) | undefined;

/** What goes along with a user's texts stays on the device for this user; whoever comes next finds none of it. */
export function keepForUser(places: DraftPlaces, auth: StoreApi<AuthContextValue>): void {
  leaveFormer?.();
  let owner: string | undefined;
  let hasEnded = false;
  let stop: (() => void) | undefined;
  let stopJoining: (() => void) | undefined;

  const chatInView = () => draftKey(places.navigation.getState().selectedConversation);
  /** Files of the library that were brought to the very chat in view join those that wait there. */
  function join(): void {
    const references = takeTransferredFiles(chatInView());
    if (references.length) places.enclosures.giveBack({ quotes: [], references }, chatInView());
  }
  function begin(userId: string): void {
    owner = userId;
    // The window's own copy does not say whose chat it was; the device knows.
    setReferencedFiles(takeTransferredFiles(chatInView()));
    stopJoining = places.navigation.subscribe(join);
    afterFirstScreen(async () => {
      const { keepEnclosures } = await untilFetched(() => import('./kept-enclosures'));
      if (hasEnded) return;
      stop = keepEnclosures(places, userId);
    });
  }
  function leave(): void {
    // Whoever has signed out has taken everything along: a second time there would be nothing left to keep.
    if (hasEnded) return;
    hasEnded = true;
    stop?.();
    stopJoining?.();
    unsubscribe();
    window.removeEventListener('UzoLogout', end, { capture: true });
  }
  function end(): void {
    leave();
    setReferencedFiles([]);
  }
  const follow = ({ authData }: AuthContextValue) => {
    if (authData && owner === undefined) begin(authData.userId);
    else if (authData && authData.userId !== owner) end();
  };
  const unsubscribe = auth.subscribe(follow);
  // Before others empty what there is to keep.
  window.addEventListener('UzoLogout', end, { capture: true });
  leaveFormer = leave;
  follow(auth.getState());
}
