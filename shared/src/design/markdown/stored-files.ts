import { serviceWebAddress } from '@/core/web-address';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** One of the user's files, as far as a link to it needs to know. */
export interface StoredFile {
  id: number;
  key: string;
  meta?: { file_name?: string } | null;
}

/** Where the user's files are kept; the navigation store has this shape. */
export interface StoredFiles<File extends StoredFile = StoredFile> {
  getState(): {
    files: readonly File[];
    refreshFiles(): Promise<readonly File[]>;
    onFileSelect(file: File): void;
    setIsFavoriteMode(on: boolean): void;
  };
}

let shelf: StoredFiles | null = null;

/** Tells file links where the files are; returns how to take it back. */
export function provideStoredFiles<File extends StoredFile>(files: StoredFiles<File>): () => void {
  const given = files as unknown as StoredFiles;
  shelf = given;
  return () => {
    if (shelf === given) shelf = null;
  };
}

/** The file library opens the file named here once; its own address loses it on the way. */
const FILE_FOCUS_KEY = 'vostrel:file-focus';

function rememberFocus({ id, key, meta }: StoredFile): void {
  const name = meta?.file_name || (key.split('/').at(-1) ?? key);
  try {
    sessionStorage.setItem(FILE_FOCUS_KEY, JSON.stringify({ fileId: id, name }));
  } catch (error) {
    console.warn('The file to open could not be remembered:', error);
  }
}

const sharedFileUrl = (path: string): string =>
  serviceWebAddress(`${NAVIGATION_ROUTES.SHARING_FILE}?sharing_file_key=${encodeURIComponent(path)}`);

export async function openStoredFile(path: string, mode: 'normal' | 'sharing'): Promise<void> {
  if (mode === 'sharing') {
    window.open(sharedFileUrl(path), '_blank', 'noopener,noreferrer');
    return;
  }
  if (!shelf) return;
  const { files, refreshFiles, setIsFavoriteMode, onFileSelect } = shelf.getState();
  const isWanted = (file: StoredFile) => file.key === path;
  try {
    let file = files.find(isWanted);
    // First, because among the favourites alone it may never be found.
    setIsFavoriteMode(false);
    file ??= (await refreshFiles()).find(isWanted);
    if (!file) return;
    onFileSelect(file);
    rememberFocus(file);
    navigation.navigate(NAVIGATION_ROUTES.FILE);
  } catch (error) {
    console.error('Failed to refresh files or navigate:', error);
  }
}
