/** One of the user's files, as far as a link to it needs to know. */
export interface StoredFile {
  id: number;
  key?: string | null;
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

export const storedFiles = (): StoredFiles | null => shelf;
