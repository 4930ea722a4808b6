import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import type { FileReference } from '../types';

const KEY = 'vostrel:file-references';
const CHANGED = 'vostrel:file-references-changed';

/** Files of the library that wait for the next message of the chat in view; the composer keeps those of the others. */
export interface FileReferenceDraft {
  target: { kind: 'new' } | { kind: 'current' | 'existing'; chatId: string; name: string };
  files: FileReference[];
  createdAt: string;
}

const NO_FILES: FileReference[] = [];
let inMemory: FileReferenceDraft | null = null;
/** Left by another screen for a chat that it opens next; it covers the files of the chat in view until then. */
let handedOver: { draft: FileReferenceDraft; covered: FileReference[] } | null = null;
/** The last text read and what it said, so that an unchanged draft stays the same record. */
let known: { text: string; draft: FileReferenceDraft | null } | null = null;

function parse(text: string): FileReferenceDraft | null {
  try {
    const draft = JSON.parse(text) as FileReferenceDraft | null;
    return Array.isArray(draft?.files) ? draft : null;
  } catch {
    return null;
  }
}

export function getPendingFileReferences(): FileReferenceDraft | null {
  const text = readItemSync('sessionStorage', KEY);
  if (!text) return inMemory;
  if (known?.text !== text) known = { text, draft: parse(text) };
  return known.draft;
}

/** For other screens: the files go to the chat that the draft names, once it is opened. */
export function setPendingFileReferences(draft: FileReferenceDraft | null): void {
  handedOver = draft && { draft, covered: handedOver?.covered ?? getReferencedFiles() };
  write(draft);
}

function write(draft: FileReferenceDraft | null): void {
  inMemory = draft;
  writeItemSync('sessionStorage', KEY, draft && JSON.stringify(draft));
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
  handedOver = null;
  write(files.length ? { target, files, createdAt: new Date().toISOString() } : null);
}

export function removeReferencedFileAt(index: number): FileReference[] {
  const draft = getPendingFileReferences();
  const files = draft?.files.filter((_, at) => at !== index) ?? [];
  const rest = draft && files.length ? { ...draft, files } : null;
  // What was taken out must not come back with the chat that it was left for.
  if (handedOver) handedOver = rest && { ...handedOver, draft: rest };
  if (draft) write(rest);
  return files;
}

/** What another screen has left for this chat; it no longer counts to the one in view. */
export function takeTransferredFiles(chat: string): FileReference[] {
  if (!handedOver) return [];
  const { draft, covered } = handedOver;
  const { target, files } = draft;
  if (chat !== (target.kind === 'new' ? 'new' : target.chatId)) return [];
  setReferencedFiles(covered);
  return files;
}
