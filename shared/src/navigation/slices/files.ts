import { showGlobalErrorNotice } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import { deleteFile, listFiles } from '../api';
import { filesOfChat } from '../files-of-chat';
import { mergeBrokenRead } from '@/core/http';
import type { FilesSlice } from '../navigation-state';
import type { CreateSlice } from '../slice';
import type { UserFile } from '../types';

/** The user's files; only favourites in favourite mode. */
export const createFileSlice: CreateSlice<FilesSlice> = ({ set, get, isSignedIn }) => {
  const listLoad = latestRun();
  let listedFavorites = false;

  const setFiles = (files: UserFile[]) =>
    set(({ selectedConversationId }) => ({
      files,
      relatedFiles: filesOfChat(files, selectedConversationId),
    }));

  async function load(onPage: (items: UserFile[]) => void): Promise<UserFile[]> {
    const favorite_only = get().isFavoriteMode;
    if (favorite_only !== listedFavorites) {
      listedFavorites = favorite_only;
      setFiles([]);
      set({ selectedFile: null });
    }
    if (!isSignedIn()) return [];
    const isCurrent = listLoad.start();
    const old = get().files;
    set({ fileLoading: true });
    const { items, failure, superseded } = await listFiles(favorite_only, {
      isCurrent,
      onPage(read) {
        // An empty list is filled page by page; a list with entries is replaced at the end.
        if (!old.length) setFiles(read);
        onPage(read);
      },
    });
    if (superseded) return [];
    setFiles(failure ? mergeBrokenRead(items, old) : items);
    set({ fileLoading: false, fileListFailed: Boolean(failure) });
    return failure ? [] : items;
  }

  return {
    files: [],
    fileLoading: false,
    fileListFailed: false,
    selectedFile: null,
    relatedFiles: [],
    onFileSelect: (selectedFile) => set({ selectedFile }),

    refreshFiles: (isWanted = () => false) =>
      new Promise((resolve) => {
        void load((items) => {
          if (items.some(isWanted)) resolve(items);
        }).then(resolve);
      }),
    async refreshRelatedInfo() {
      await get().refreshFiles();
    },

    async deleteFile(id) {
      if (!isSignedIn()) return false;
      const response = await deleteFile(id);
      if (response.error) showGlobalErrorNotice(response);
      else {
        // Removes it at once, even if the next reading fails.
        setFiles(get().files.filter((file) => file.id !== id));
        if (get().selectedFile?.id === id) set({ selectedFile: null });
      }
      await get().refreshFiles();
      return !response.error;
    },
  };
};
