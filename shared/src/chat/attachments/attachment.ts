import type { ChatMessageFile } from '@/conversation/types';

export const ATTACHMENT_BUCKET = 'chat-image';

/** A picked file on its way into a message. */
export interface ComposerAttachment {
  /** Its identity for its whole life. */
  localUri: string;
  /** What a preview shows: the file itself, later its public address. */
  uri: string;
  mime_type: string;
  /** Bucket and path. */
  key: string;
  file: Blob;
  uploadStatus: 'uploading' | 'success' | 'failed';
  /** Percent of the upload. */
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

/** The page keeps a picked file in memory for as long as its local address lives. */
export function release({ localUri }: ComposerAttachment): void {
  if (localUri.startsWith('blob:')) URL.revokeObjectURL(localUri);
}
