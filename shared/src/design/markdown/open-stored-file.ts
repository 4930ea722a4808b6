import { encodeText } from '@/platform/encode-text';
import { serviceWebAddress } from '@/core/web-address';
import { saveFileFocus } from '@/routing/file-focus';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { storedFiles, type StoredFile } from './stored-files';

const sharedFileUrl = (path: string): string =>
  serviceWebAddress(`${NAVIGATION_ROUTES.SHARING_FILE}?sharing_file_key=${encodeText(path)}`);

/** Returns false if the user has no such file. */
export async function openStoredFile(path: string, mode: 'normal' | 'sharing'): Promise<boolean> {
  if (mode === 'sharing') {
    window.open(sharedFileUrl(path), '_blank', 'noopener,noreferrer');
    return true;
  }
  const store = storedFiles();
  if (!store) return false;
  const { files, refreshFiles, setIsFavoriteMode, onFileSelect } = store.getState();
  const isTarget = (file: StoredFile) => file.key === path;
  const from = navigation.getCurrentRoute();
  try {
    let file = files.find(isTarget);
    // Must come before the refresh, which would otherwise only load favourites.
    setIsFavoriteMode(false);
    file ??= (await refreshFiles(isTarget)).find(isTarget);
    // Stops if the user has navigated elsewhere meanwhile.
    if (navigation.getCurrentRoute() !== from) return true;
    if (!file) return false;
    onFileSelect(file);
    saveFileFocus({ fileId: file.id, name: file.meta?.file_name || (path.split('/').at(-1) ?? path) });
    navigation.navigate(NAVIGATION_ROUTES.FILE);
  } catch (error) {
    console.error('Failed to refresh files or navigate:', error);
  }
  return true;
}
