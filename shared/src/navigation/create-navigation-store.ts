import { createStore, type StoreApi } from 'zustand';
import type { AccountStore, AuthContextValue } from '@/core/auth';
import { provideStoredFiles } from '@/design/markdown/stored-files';
import { retryUntilLoaded } from '@/platform/later-part';
import { subscribeRoute } from '@/routing/navigation';
import { isStandaloneSharingRoute } from '@/routing/web-path';
import { getFileIcon } from './file-icon';
import { syncAddress } from './sync-address';
import { followEvents } from './follow-events';
import { getAvatarBackgroundColor } from './letter-avatar-color';
import { loadForUser } from './load-for-user';
import { retryChatList } from './retry-chat-list';
import { refreshOnReturn } from './refresh-on-return';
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
  /** Loads the drafts in the background; text typed meanwhile is merged with them. */
  function loadDrafts(): () => void {
    let hasEnded = false;
    let stop: (() => void) | undefined;
    void retryUntilLoaded(() => import('./persist-chat-drafts')).then((module) => {
      if (!hasEnded) stop = module.persistChatDrafts(store, auth);
    });
    return () => {
      hasEnded = true;
      stop?.();
    };
  }
  let hasLoaded = false;
  return {
    store,
    async load() {
      // Shared pages show no data of the user.
      if (isStandaloneSharingRoute()) return true;
      const isReload = hasLoaded;
      hasLoaded = true;
      return loadForUser(store, isReload);
    },
    follow(reload) {
      let wasSharing = isStandaloneSharingRoute();
      const stopRoute = subscribeRoute(() => {
        const isSharing = isStandaloneSharingRoute();
        if (wasSharing && !isSharing) reload();
        wasSharing = isSharing;
      });
      const unsubscribers = [
        loadDrafts(),
        followEvents(store),
        syncAddress(store),
        provideStoredFiles(store),
        retryChatList(store),
        refreshOnReturn(store),
      ];
      return () => {
        for (const unsubscribe of [stopRoute, ...unsubscribers]) unsubscribe();
        store.getState().clearAvatarBlobUrl();
      };
    },
  };
}
