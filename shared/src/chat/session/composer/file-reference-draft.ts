import type { FileReference } from '../../types';

const KEY = 'vostrel:file-references';
const CHANGED = 'vostrel:file-references-changed';

/** Files of the library that wait for the next message. One draft for the whole window, whatever chat is shown. */
export interface FileReferenceDraft {
  target: { kind: 'new' } | { kind: 'current' | 'existing'; chatId: string; name: string };
  files: FileReference[];
  createdAt: string;
}

let inMemory: FileReferenceDraft | null = null;

export function getPendingFileReferences(): FileReferenceDraft | null {
  try {
    const stored = sessionStorage.getItem(KEY);
    return stored ? (JSON.parse(stored) as FileReferenceDraft) : inMemory;
  } catch {
    return inMemory;
  }
}

export function setPendingFileReferences(draft: FileReferenceDraft | null): void {
  inMemory = draft;
  try {
    if (draft) sessionStorage.setItem(KEY, JSON.stringify(draft));
    else sessionStorage.removeItem(KEY);
  } catch {
    // The copy in memory serves this window.
  }
  window.dispatchEvent(new Event(CHANGED));
}

export function subscribeFileReferences(listener: () => void): () => void {
  window.addEventListener(CHANGED, listener);
  return () => window.removeEventListener(CHANGED, listener);
}
