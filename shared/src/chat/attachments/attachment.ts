import type { ChatMessageFile } from '@/conversation/types';

export const ATTACHMENT_BUCKET = 'chat-image';

/** A file picked for the next message. */
export interface ComposerAttachment {
  /** Unique id: the address of the local copy, or the storage key if there is none. */
  localUri: string;
  /** Address for the preview: the local file, after the upload its public address. */
  uri: string;
  mime_type: string;
  /** Bucket and path. */
  key: string;
  /** Empty if it was uploaded before a restart, or with a question that is edited again. */
  file: Blob;
  uploadStatus: 'uploading' | 'success' | 'failed';
  /** In percent. */
  progress: number;
  displayName: string;
  fileSize: number | null;
  kind: 'image' | 'file';
}

export const toMessageFile = (attachment: ComposerAttachment): ChatMessageFile => ({
  key: attachment.key,
  mime_type: attachment.mime_type,
  origin_file_name: attachment.displayName,
  ...(attachment.fileSize === null ? {} : { size_bytes: attachment.fileSize }),
});

/** Frees the memory of the file's local copy. */
export function releaseLocalCopy({ localUri }: ComposerAttachment): void {
  if (localUri.startsWith('blob:')) URL.revokeObjectURL(localUri);
}
