import type { FileReference } from '@/conversation/types';

const KEY = 'vostrel:file-references';
const CHANGED = 'vostrel:file-references-changed';

/** Files of the library that wait for the next message. One draft for the whole window, whatever chat is shown. */
export interface FileReferenceDraft {
  target: { kind: 'new' } | { kind: 'current' | 'existing'; chatId: string; name: string };
  files: FileReference[];
  createdAt: string;
}

const NO_FILES: FileReference[] = [];
let inMemory: FileReferenceDraft | null = null;
/** The last text read and what it said, so that an unchanged draft stays the same record. */
let known: { text: string; draft: FileReferenceDraft | null } | null = null;

function stored(): string | null {
  try {
    return sessionStorage.getItem(KEY);
  } catch {
    return null;
  }
}

function parse(text: string): FileReferenceDraft | null {
  try {
    const draft = JSON.parse(text) as FileReferenceDraft | null;
    return Array.isArray(draft?.files) ? draft : null;
  } catch {
    return null;
  }
}

export function getPendingFileReferences(): FileReferenceDraft | null {
  const text = stored();
  if (!text) return inMemory;
  if (known?.text !== text) known = { text, draft: parse(text) };
  return known.draft;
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
  if (typeof window === 'undefined') return () => {};
  window.addEventListener(CHANGED, listener);
  return () => window.removeEventListener(CHANGED, listener);
}

export const getReferencedFiles = (): FileReference[] => getPendingFileReferences()?.files ?? NO_FILES;

/** Replaces the files; where they were meant to go stays. */
export function setReferencedFiles(files: FileReference[]): void {
  const target = getPendingFileReferences()?.target ?? { kind: 'new' };
  setPendingFileReferences(files.length ? { target, files, createdAt: new Date().toISOString() } : null);
}

export function removeReferencedFileAt(index: number): FileReference[] {
  const draft = getPendingFileReferences();
  const files = draft?.files.filter((_, at) => at !== index) ?? [];
  if (draft) setPendingFileReferences(files.length ? { ...draft, files } : null);
  return files;
}
