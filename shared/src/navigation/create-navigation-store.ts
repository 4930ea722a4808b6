import { createStore, type StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { copyTextCrossPlatform } from '@/platform/clipboard';
import { getFileIcon } from './file-icon';
import { getAvatarBackgroundColor } from './letter-avatar-color';
import type { NavigationContextValue } from './navigation-context';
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
    return await copyTextCrossPlatform(text);
  } catch (error) {
    console.error('Web copy failed:', error);
    return false;
  }
}

export function createNavigationStore(auth: StoreApi<AuthContextValue>): StoreApi<NavigationContextValue> {
  return createStore<NavigationContextValue>((setState, getState) => {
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
}
