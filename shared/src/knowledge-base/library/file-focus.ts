import { FILE_FOCUS_KEY, type FileFocus } from '@/conversation/library/file-focus';

/** What was asked for in the address, else by another screen. */
export function readFileFocus(): FileFocus | null {
  const query = new URLSearchParams(window.location.search);
  const [fileId, kbPath, name] = [Number(query.get('file')), query.get('kbPath'), query.get('name')];
  const called = name ? { name } : {};
  if (Number.isFinite(fileId) && fileId > 0) return { fileId, ...called };
  if (kbPath) return { kbPath, ...called };
  try {
    const kept = JSON.parse(sessionStorage.getItem(FILE_FOCUS_KEY) ?? 'null') as FileFocus | null;
    return kept && (kept.kbPath || kept.fileId) ? kept : null;
  } catch {
    return null;
  }
}

/** It is shown once. */
export function forgetFileFocus(): void {
  try {
    sessionStorage.removeItem(FILE_FOCUS_KEY);
  } catch {
    // Nothing was kept either.
  }
}
