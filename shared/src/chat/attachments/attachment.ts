import {
  buildChatAttachmentObjectName,
  CHAT_ATTACHMENT_MAX_SIZE_BYTES,
  inferAttachmentExtension,
  isAllowedChatAttachmentAsset,
  isImageAttachment,
  normalizeAttachmentMimeType,
  resolveAttachmentDisplayName,
  type ComposerAsset,
} from '@/design/values/attachments';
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

/** Why a file cannot be attached; nothing when it can. */
export function refusalOf(asset: ComposerAsset): string | null {
  if (!isAllowedChatAttachmentAsset(asset)) return '不支持的文件格式';
  return asset.fileSize > CHAT_ATTACHMENT_MAX_SIZE_BYTES ? '每个附件不超过 10MB' : null;
}

export function toAttachment(
  asset: ComposerAsset,
  owner: { userId: string; chatId: number },
  index: number,
  now: number,
): ComposerAttachment {
  const extension = inferAttachmentExtension(asset) || 'bin';
  const mime_type = normalizeAttachmentMimeType(asset, extension);
  const name = buildChatAttachmentObjectName(extension, index, now);
  const key = `${ATTACHMENT_BUCKET}/${owner.userId}/${owner.chatId}/${name}`;
  return {
    localUri: asset.uri || `${key}-${index}`,
    uri: asset.uri,
    mime_type,
    key,
    file: asset.file,
    uploadStatus: 'uploading',
    progress: 0,
    displayName: resolveAttachmentDisplayName(asset.fileName, extension),
    fileSize: asset.fileSize ?? null,
    kind: isImageAttachment(mime_type, extension) ? 'image' : 'file',
  };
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
