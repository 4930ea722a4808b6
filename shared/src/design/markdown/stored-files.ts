/** The properties of a stored file that links need. */
export interface StoredFile {
  id: number;
  key?: string | null;
  meta?: { file_name?: string } | null;
}

/** The store of the user's files; implemented by the navigation store. */
export interface StoredFiles<File extends StoredFile = StoredFile> {
  getState(): {
    files: readonly File[];
    /** Does not wait for the rest of a long list once a wanted file has been read. */
    refreshFiles(isWanted?: (file: File) => boolean): Promise<readonly File[]>;
    onFileSelect(file: File): void;
    setIsFavoriteMode(on: boolean): void;
  };
}

let store: StoredFiles | null = null;

/** Sets the store that file links use; returns a function that removes it. */
export function provideStoredFiles<File extends StoredFile>(files: StoredFiles<File>): () => void {
  const provided = files as unknown as StoredFiles;
  store = provided;
  return () => {
    if (store === provided) store = null;
  };
}

export const storedFiles = (): StoredFiles | null => store;
