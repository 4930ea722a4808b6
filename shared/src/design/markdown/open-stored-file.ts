import { writeNote } from '@/core/storage/page-stores';
import { serviceWebAddress } from '@/core/web-address';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { storedFiles, type StoredFile } from './stored-files';

/** The file library opens the file named here once; its own address loses it on the way. */
const FILE_FOCUS_KEY = 'vostrel:file-focus';

function rememberFocus({ id, key, meta }: StoredFile): void {
  const name = meta?.file_name || (key.split('/').at(-1) ?? key);
  writeNote('sessionStorage', FILE_FOCUS_KEY, JSON.stringify({ fileId: id, name }));
}

const sharedFileUrl = (path: string): string =>
  serviceWebAddress(`${NAVIGATION_ROUTES.SHARING_FILE}?sharing_file_key=${encodeURIComponent(path)}`);

export async function openStoredFile(path: string, mode: 'normal' | 'sharing'): Promise<void> {
  if (mode === 'sharing') {
    window.open(sharedFileUrl(path), '_blank', 'noopener,noreferrer');
    return;
  }
  const shelf = storedFiles();
  if (!shelf) return;
  const { files, refreshFiles, setIsFavoriteMode, onFileSelect } = shelf.getState();
  const isWanted = (file: StoredFile) => file.key === path;
  const from = navigation.getCurrentRoute();
  try {
    let file = files.find(isWanted);
    // First, because among the favourites alone it may never be found.
    setIsFavoriteMode(false);
    file ??= (await refreshFiles()).find(isWanted);
    // Whoever has gone elsewhere meanwhile is not fetched back.
    if (!file || navigation.getCurrentRoute() !== from) return;
    onFileSelect(file);
    rememberFocus(file);
    navigation.navigate(NAVIGATION_ROUTES.FILE);
  } catch (error) {
    console.error('Failed to refresh files or navigate:', error);
  }
}
