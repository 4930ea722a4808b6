import { createStore, type StoreApi } from 'zustand';
import type { AccountStore, AuthContextValue } from '@/core/auth';
import { provideStoredFiles } from '@/design/markdown/stored-files';
import { untilFetched } from '@/platform/later-part';
import { subscribeRoute } from '@/routing/navigation';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { getFileIcon } from './file-icon';
import { followAddress } from './follow-address';
import { followEvents } from './follow-events';
import { getAvatarBackgroundColor } from './letter-avatar-color';
import { loadForUser } from './load-for-user';
import { mendChatList } from './mend-chat-list';
import { readOnReturn } from './read-on-return';
import type { NavigationContextValue } from './navigation-state';
import { getPreBuildPrompt } from './quick-prompts';
import { createSliceTools } from './slice';
import { createChatSlice } from './slices/chats';
import { createFavouriteSlice } from './slices/favourites';
import { createFileSlice } from './slices/files';
import { createNoticeSlice } from './slices/notices';
import { createPhoneStateSlice } from './slices/phone-state';
import { createUserSlice } from './slices/user';
import { createVersionSlice } from './slices/versions';

async function copyText(text: string): Promise<boolean> {
  try {
    const { copyTextCrossPlatform } = await import('@/platform/clipboard');
    return await copyTextCrossPlatform(text);
  } catch (error) {
    console.error('Web copy failed:', error);
    return false;
  }
}

export function createNavigationStore(
  auth: StoreApi<AuthContextValue>,
): AccountStore<NavigationContextValue> {
  const store = createStore<NavigationContextValue>((setState, getState) => {
    const tools = createSliceTools({ setState, getState }, auth);
    return {
      ...createChatSlice(tools),
      ...createUserSlice(tools),
      ...createFileSlice(tools),
      ...createFavouriteSlice(tools),
      ...createNoticeSlice(tools),
      ...createVersionSlice(tools),
      ...createPhoneStateSlice(tools),
      getPreBuildPrompt,
      getFileIcon,
      getAvatarBackgroundColor,
      copyTextUsingWebAPI: copyText,
    };
  });
  /** The text box does not wait for what is kept; both are merged. */
  function keepDrafts(): () => void {
    let hasEnded = false;
    let stop: (() => void) | undefined;
    void untilFetched(() => import('./kept-drafts')).then((kept) => {
      if (!hasEnded) stop = kept.keepDrafts(store, auth);
    });
    return () => {
      hasEnded = true;
      stop?.();
    };
  }
  let hasBegun = false;
  return {
    store,
    async load() {
      // A shared page is nobody's own.
      if (isStandaloneSharingRoute()) return true;
      const comesBack = hasBegun;
      hasBegun = true;
      return loadForUser(store, comesBack);
    },
    follow(reload) {
      let wasSharing = isStandaloneSharingRoute();
      const stopRoute = subscribeRoute(() => {
        const isSharing = isStandaloneSharingRoute();
        if (wasSharing && !isSharing) reload();
        wasSharing = isSharing;
      });
      const stops = [
        keepDrafts(),
        followEvents(store),
        followAddress(store),
        provideStoredFiles(store),
        mendChatList(store),
        readOnReturn(store),
      ];
      return () => {
        for (const stop of [stopRoute, ...stops]) stop();
        store.getState().clearAvatarBlobUrl();
      };
    },
  };
}
