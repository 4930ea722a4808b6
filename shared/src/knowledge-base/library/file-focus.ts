import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { parseJsonObject } from '@/platform/json-object';
import { FILE_FOCUS_KEY, type FileFocusRecord } from '@/routing/file-focus';

/** What was asked for in the address, else by another screen. */
export function readFileFocus(): FileFocusRecord | null {
  const query = new URLSearchParams(window.location.search);
  const [fileId, kbPath, name] = [Number(query.get('file')), query.get('kbPath'), query.get('name')];
  const called = name ? { name } : {};
  if (Number.isFinite(fileId) && fileId > 0) return { fileId, ...called };
  if (kbPath) return { kbPath, ...called };
  const kept: FileFocusRecord | null = parseJsonObject(readItemSync('sessionStorage', FILE_FOCUS_KEY));
  return kept?.kbPath || kept?.fileId ? kept : null;
}

/** It is shown once. */
export const forgetFileFocus = (): void => writeItemSync('sessionStorage', FILE_FOCUS_KEY, null);
