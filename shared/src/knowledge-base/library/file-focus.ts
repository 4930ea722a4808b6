import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import { FILE_FOCUS_KEY, type FileFocusRecord } from '@/routing/file-focus';

/** The file to open, from the address or stored by another screen. */
export function readFileFocus(): FileFocusRecord | null {
  const query = new URLSearchParams(window.location.search);
  const [fileId, kbPath, name] = [Number(query.get('file')), query.get('kbPath'), query.get('name')];
  const nameField = name ? { name } : {};
  if (Number.isFinite(fileId) && fileId > 0) return { fileId, ...nameField };
  if (kbPath) return { kbPath, ...nameField };
  const stored: FileFocusRecord | null = parseJsonObject(readItemSync('sessionStorage', FILE_FOCUS_KEY));
  return stored?.kbPath || stored?.fileId ? stored : null;
}

/** Clears the file to open, which is opened only once. */
export const clearFileFocus = (): void => writeItemSync('sessionStorage', FILE_FOCUS_KEY, null);
