import type { UploadInput } from './selection';

export interface DroppedFiles {
  entries: UploadInput[];
  /** Hidden folders inside those that were dropped. */
  ignoredDirs: number;
  errors: { path: string; message: string }[];
}

export const fileEntriesOf = (files: Iterable<File>): UploadInput[] =>
  Array.from(files, (file) => ({ path: file.webkitRelativePath || file.name, bytes: file.size, file }));

const fileOf = (entry: FileSystemFileEntry) =>
  new Promise<File>((resolve, reject) => entry.file(resolve, reject));

/** Reads all entries of a folder. `readEntries` returns them in batches and ends with an empty one. */
async function childrenOf(folder: FileSystemDirectoryEntry): Promise<FileSystemEntry[]> {
  const reader = folder.createReader();
  const entries: FileSystemEntry[] = [];
  for (;;) {
    const batch = await new Promise<FileSystemEntry[]>((resolve, reject) =>
      reader.readEntries(resolve, reject),
    );
    if (!batch.length) return entries;
    entries.push(...batch);
  }
}

async function walk(entry: FileSystemEntry, depth: number, found: DroppedFiles): Promise<void> {
  const path = (entry.fullPath || entry.name).replace(/^\/+/, '');
  if (entry.isFile) {
    const file = await fileOf(entry as FileSystemFileEntry);
    found.entries.push({ path: path || file.name, bytes: file.size, file });
  } else if (entry.isDirectory && !entry.name.startsWith('.')) {
    for (const child of await childrenOf(entry as FileSystemDirectoryEntry))
      await walk(child, depth + 1, found);
  } else if (entry.isDirectory && depth > 0) found.ignoredDirs += 1;
  else if (entry.isDirectory)
    found.errors.push({ path, message: `这个目录名不可用（不能以 . 开头）：${entry.name}` });
}

/** Reads all files of a drop, including those in folders. Rejects if one cannot be read. */
export async function entriesFromDataTransfer(transfer: DataTransfer): Promise<DroppedFiles> {
  // `items` is emptied when the event handler returns, so entries are read synchronously.
  const dropped = Array.from(transfer.items, (item) => item.webkitGetAsEntry?.()).filter(
    (entry) => entry !== null && entry !== undefined,
  );
  const found: DroppedFiles = { entries: [], ignoredDirs: 0, errors: [] };
  if (!dropped.length) found.entries = fileEntriesOf(transfer.files);
  for (const entry of dropped) await walk(entry, 0, found);
  return found;
}
