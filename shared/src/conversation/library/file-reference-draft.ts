import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import type { FileReference } from '../types';

const KEY = 'vostrel:file-references';
const CHANGED = 'vostrel:file-references-changed';

/**
 * Files of the library to be sent with the next message of the visible chat. The composer stores those of the
 * other chats.
 */
interface FileReferenceDraft {
  /** The chat that receives the files; "current" and "existing" are treated alike. */
  target: { kind: 'new' } | { kind: 'current' | 'existing'; chatId: string; name: string };
  files: FileReference[];
  createdAt: string;
}

const NO_FILES: FileReference[] = [];
/**
 * Files that another screen has set for the chat that it is about to open. Until that chat takes them, they replace the files of
 * the chat that is still open.
 */
let transferred: { draft: FileReferenceDraft; replacedFiles: FileReference[] } | null = null;
/** The last text that was parsed and its result, so that an unchanged draft keeps its identity. */
let lastParsed: { text: string; draft: FileReferenceDraft | null } | null = null;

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
  if (!text) return null;
  if (lastParsed?.text !== text) lastParsed = { text, draft: parse(text) };
  return lastParsed.draft;
}

/** Transfers files from another screen to the draft's chat, which takes them when it opens. */
export function setPendingFileReferences(draft: FileReferenceDraft | null): void {
  transferred = draft && { draft, replacedFiles: transferred?.replacedFiles ?? getReferencedFiles() };
  write(draft);
}

function write(draft: FileReferenceDraft | null): void {
  writeItemSync('sessionStorage', KEY, draft && JSON.stringify(draft));
  window.dispatchEvent(new Event(CHANGED));
}

export function subscribeFileReferences(listener: () => void): () => void {
  if (typeof window === 'undefined') return () => {};
  window.addEventListener(CHANGED, listener);
  return () => window.removeEventListener(CHANGED, listener);
}

export const getReferencedFiles = (): FileReference[] => getPendingFileReferences()?.files ?? NO_FILES;

/** Replaces the files; their target chat stays. */
export function setReferencedFiles(files: FileReference[]): void {
  const target = getPendingFileReferences()?.target ?? { kind: 'new' };
  transferred = null;
  write(files.length ? { target, files, createdAt: new Date().toISOString() } : null);
}

export function removeReferencedFileAt(index: number): FileReference[] {
  const draft = getPendingFileReferences();
  if (!draft) return [];
  const files = draft.files.filter((_, position) => position !== index);
  const rest = { ...draft, files };
  // The removed file must not return when the target chat opens.
  if (transferred) transferred = { ...transferred, draft: rest };
  write(files.length ? rest : null);
  return files;
}

/** Returns the files that another screen has set for the opening chat, and gives the previous chat its own files back. */
export function takeTransferredFiles(chat: string): FileReference[] {
  if (!transferred) return [];
  const { draft, replacedFiles } = transferred;
  const { target, files } = draft;
  if (chat !== (target.kind === 'new' ? 'new' : target.chatId)) return [];
  setReferencedFiles(replacedFiles);
  return files;
}
