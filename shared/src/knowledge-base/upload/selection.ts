import { sizeInUnits } from '@/design/values/file-size';
import type { KbUploadEntry, KbUploadSelection } from './types';

const MB = 1024 ** 2;
export const KB_UPLOAD_MAX_FILE_MB = 25;
export const KB_UPLOAD_MAX_BATCH_MB = 100;
export const KB_UPLOAD_MAX_FILE_BYTES = KB_UPLOAD_MAX_FILE_MB * MB;
export const KB_UPLOAD_MAX_BATCH_BYTES = KB_UPLOAD_MAX_BATCH_MB * MB;
/** Number of selected files listed by name. */
export const KB_UPLOAD_PREVIEW_LIMIT = 5;

export interface UploadInput {
  /** The file's path in the selected folder, or its name. */
  path: string;
  bytes: number;
  file?: File;
}
type RawUploadEntry = UploadInput & { key: string };
/** An error found while reading dropped folders. */
interface DropError {
  path: string;
  message: string;
}

/** Thrown for an invalid path, with a message for the user. */
class UploadPathError extends Error {
  override name = 'UploadPathError';
}

/** Dotfiles, hidden Windows files, and the lock files ("~$…") that Word creates beside open documents. */
const HIDDEN = /^(?:\.|~\$|thumbs\.db$|desktop\.ini$)/i;

/** @returns `skip` for hidden files and files in hidden folders */
function normalizeSelectionPath(raw: string | null | undefined): { skip: boolean; path: string } {
  const text = (raw ?? '').trim().replaceAll('\\', '/');
  const segments = text.split('/').filter((segment) => segment && segment !== '.');
  if (!segments.length || text.includes('\0')) throw new UploadPathError('文件名不合法');
  if (segments.includes('..')) throw new UploadPathError('文件名不能包含 ..');
  return { skip: segments.some((segment) => HIDDEN.test(segment)), path: segments.join('/') };
}

function tryNormalize(raw: string): { skip: boolean; path: string } | { message: string } {
  try {
    return normalizeSelectionPath(raw);
  } catch (error) {
    return { message: error instanceof UploadPathError ? error.message : `路径不可用：${raw}` };
  }
}

/** Sorts the selected files into accepted ones and errors. */
export function analyzeSelection(entries: readonly RawUploadEntry[]): Omit<KbUploadSelection, 'ready'> {
  const accepted = new Map<string, KbUploadEntry>();
  const errors: { key: string; path?: string; message: string }[] = [];
  let ignoredCount = 0;
  for (const { key, path: raw, bytes } of entries) {
    const result = tryNormalize(raw);
    if ('message' in result) {
      errors.push({ key, path: raw, message: result.message });
      continue;
    }
    const { skip, path } = result;
    if (skip) ignoredCount += 1;
    else if (bytes > KB_UPLOAD_MAX_FILE_BYTES)
      errors.push({ key, path, message: `${path} 超过 ${KB_UPLOAD_MAX_FILE_MB}MB 上限，已拒绝` });
    else if (accepted.has(path))
      errors.push({ key, path, message: `同一路径重复出现：${path}（请删掉重复项）` });
    else accepted.set(path, { key, path, bytes: Number.isFinite(bytes) ? bytes : 0 });
  }
  const list = [...accepted.values()];
  const totalBytes = list.reduce((sum, { bytes }) => sum + bytes, 0);
  if (totalBytes > KB_UPLOAD_MAX_BATCH_BYTES)
    errors.push({
      key: 'batch-size',
      message: `一次最多 ${KB_UPLOAD_MAX_BATCH_MB}MB，建议分批上传或删掉部分文件`,
    });
  return { accepted: list, errors, ignoredCount, totalBytes };
}

const selectionReady = ({ accepted, errors }: Pick<KbUploadSelection, 'accepted' | 'errors'>): boolean =>
  accepted.length > 0 && !errors.length;

export const emptySelectionState: KbUploadSelection = {
  accepted: [],
  errors: [],
  ignoredCount: 0,
  totalBytes: 0,
  ready: false,
};

/** The files selected so far. Each change checks all of them again, since errors depend on the other files. */
export function createUploadSelection() {
  let nextKey = 0;
  let raw: RawUploadEntry[] = [];
  let dropErrors: (DropError & { key: string })[] = [];
  let hiddenFolders = 0;
  let state = emptySelectionState;
  const update = () => {
    const found = analyzeSelection(raw);
    const errors = [...dropErrors, ...found.errors];
    const ignoredCount = hiddenFolders + found.ignoredCount;
    state = { ...found, errors, ignoredCount, ready: selectionReady({ ...found, errors }) };
    return state;
  };
  return {
    getState: () => state,
    getRawEntries: () => [...raw],
    add(
      entries: readonly UploadInput[],
      { ignoredDirs = 0, errors = [] }: { ignoredDirs?: number; errors?: readonly DropError[] } = {},
    ) {
      const added = entries.map((entry) => ({ ...entry, key: `raw-${nextKey++}` }));
      raw = [...raw, ...added];
      dropErrors = [...dropErrors, ...errors.map((error) => ({ ...error, key: `extra-${nextKey++}` }))];
      hiddenFolders += ignoredDirs;
      return { state: update(), addedKeys: added.map(({ key }) => key) };
    },
    /** Removes a file or an error by its key; an error's key also removes its file. */
    remove(key: string): boolean {
      const isOther = (item: { key: string }) => item.key !== key;
      const [files, errors] = [raw.filter(isOther), dropErrors.filter(isOther)];
      if (files.length === raw.length && errors.length === dropErrors.length) return false;
      [raw, dropErrors] = [files, errors];
      update();
      return true;
    },
    clear() {
      [raw, dropErrors, hiddenFolders] = [[], [], 0];
      update();
    },
  };
}
type UploadSelectionStore = ReturnType<typeof createUploadSelection>;

/** The accepted files with their paths, in order. */
export function collectSelectedFiles(selection: UploadSelectionStore): { files: File[]; paths: string[] } {
  const files = new Map(selection.getRawEntries().map(({ key, file }) => [key, file]));
  const found = selection.getState().accepted.flatMap(({ key, path }) => {
    const file = files.get(key);
    return file ? [{ file, path }] : [];
  });
  return { files: found.map(({ file }) => file), paths: found.map(({ path }) => path) };
}

export function formatProgressBytes(size: number): string {
  if (!Number.isFinite(size) || size < 0) return '0 B';
  return size < 1024 ? `${Math.round(size)} B` : sizeInUnits(size, [1, 1]);
}
