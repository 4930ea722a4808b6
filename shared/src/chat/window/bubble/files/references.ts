import type { ChatMessage, FileReference } from '@/conversation/types';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';

/** A file of a message as the service sends it; uploads have no source. */
export type MessageFile = Partial<Omit<FileReference, 'source'>> & { source?: string };

export const readMessageFiles = (files: ChatMessage['files'] | null): readonly MessageFile[] =>
  listOrEmpty<MessageFile | null>(files).filter((file) => file !== null);

/** True if the message refers to a file of the library, false for an upload. */
export const isReferencedMessageFile = ({ source, file_id }: MessageFile): boolean =>
  source === 'kb' || source === 'report' || Boolean(source && file_id);

export const referenceSourceOf = ({ source }: MessageFile): FileReference['source'] =>
  source === 'kb' || source === 'report' ? source : 'attachment';

export const referenceDisplayName = ({ origin_file_name, key }: MessageFile): string =>
  (textOrEmpty(origin_file_name) || textOrEmpty(key) || '未命名文件').trim();

const MB = 1024 * 1024;

export function formatReferenceSize(size: unknown): string | null {
  if (typeof size !== 'number' || !Number.isFinite(size) || size <= 0) return null;
  return size >= MB ? `${(size / MB).toFixed(1)} MB` : `${Math.max(1, Math.round(size / 1024))} KB`;
}

/** Returns a message's library files as the composer needs them to send them again. */
export const referencedFilesToComposerPayloads = (files: readonly MessageFile[]): FileReference[] =>
  files.filter(isReferencedMessageFile).map((file) => ({
    source: referenceSourceOf(file),
    key: textOrEmpty(file.key),
    ...(typeof file.file_id === 'number' ? { file_id: file.file_id } : {}),
    ...(file.kb_path ? { kb_path: file.kb_path } : {}),
    origin_file_name: referenceDisplayName(file),
    mime_type: file.mime_type || 'application/octet-stream',
  }));
