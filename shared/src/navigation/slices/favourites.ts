import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { applyChange } from '@/platform/change';
import { latestRun } from '@/platform/latest-run';
import { createMessageFavorites, deleteGroup, getGroups } from '../api';
import { createTempChatConversation } from '../new-chat';
import { mergeBrokenRead } from '@/core/http';
import type { FavouritesSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';
import type { FavoriteGroup } from '../types';

/** Only groups that belong to a chat are shown. */
const isChatGroup = ({ meta }: FavoriteGroup): boolean =>
  Boolean(meta?.chat_id) && (!meta?.type || meta.type === 'chat');

/** Groups of favourite messages, and the modes to view and select them. */
export const createFavouriteSlice: CreateSlice<FavouritesSlice> = ({ set, get, isSignedIn }) => {
  const listLoad = latestRun();
  return {
    isFavoriteMode: false,
    chatFavoriteMode: false,
    selectedMessages: [],
    selectedGroupId: null,
    favoriteChatGroups: [],
    favoriteGroupsLoading: false,
    favoriteGroupsFailed: false,
    setChatFavoriteMode: (chatFavoriteMode) => set({ chatFavoriteMode }),
    setSelectedMessages: (change) =>
      set(({ selectedMessages }) => ({ selectedMessages: applyChange(change, selectedMessages) })),
    setSelectedGroupId: (selectedGroupId) => set({ selectedGroupId }),
    setFavoriteChatGroups: (change) =>
      set(({ favoriteChatGroups }) => ({ favoriteChatGroups: applyChange(change, favoriteChatGroups) })),

    setIsFavoriteMode(on) {
      if (on === get().isFavoriteMode) return;
      set({ isFavoriteMode: on, selectedGroupId: null });
      if (on) {
        set({ selectedFile: null });
        get().setSelectedConversation(createTempChatConversation());
        void get().refreshFavoriteGroups();
      }
      void get().refreshFiles();
    },

    async refreshFavoriteGroups() {
      if (!isSignedIn()) return;
      const isCurrent = listLoad.start();
      set({ favoriteGroupsLoading: true });
      const { items, failure, superseded } = await getGroups({
        isCurrent,
        // A long list shows its first page at once.
        onPage: (page) =>
          get().favoriteChatGroups.length || set({ favoriteChatGroups: page.filter(isChatGroup) }),
      });
      if (superseded) return;
      const groups = items.filter(isChatGroup);
      set(({ favoriteChatGroups }) => ({
        favoriteChatGroups: failure ? mergeBrokenRead(groups, favoriteChatGroups) : groups,
        favoriteGroupsLoading: false,
        favoriteGroupsFailed: Boolean(failure),
      }));
    },

    async handleDeleteGroup(id) {
      if (!isSignedIn()) return false;
      const response = await deleteGroup(id);
      if (response.error) {
        showGlobalErrorNotice(response, { fallback: '取消收藏失败' });
        return false;
      }
      showGlobalToast('取消收藏成功', 'success');
      set(({ favoriteChatGroups, selectedGroupId }) => ({
        favoriteChatGroups: favoriteChatGroups.filter((group) => group.id !== id),
        selectedGroupId: selectedGroupId === id ? null : selectedGroupId,
      }));
      // A list that was being read meanwhile still contains it.
      if (get().favoriteGroupsLoading) void get().refreshFavoriteGroups();
      return true;
    },

    async createMessageFavorite(chatId, messageIds, name) {
      const response = await createMessageFavorites(messageIds, name, chatId);
      if (response.error || !response.data) {
        showGlobalErrorNotice(response, { fallback: '收藏失败' });
        return false;
      }
      showGlobalToast('收藏成功', 'success');
      return true;
    },
  };
};
