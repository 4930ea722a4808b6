import {
  buildChatAttachmentObjectName,
  CHAT_ATTACHMENT_MAX_MB,
  CHAT_ATTACHMENT_MAX_SIZE_BYTES,
  inferAttachmentExtension,
  isAllowedChatAttachmentAsset,
  isImageAttachment,
  normalizeAttachmentMimeType,
  resolveAttachmentDisplayName,
  type ComposerAsset,
} from '@/design/values/attachments';
import { ATTACHMENT_BUCKET, type ComposerAttachment } from './attachment';

// Turns a file that the user has picked (an "asset") into an attachment of the next message.

/** Returns why a file cannot be attached, or null if it can. */
export function getRefusalText(asset: ComposerAsset): string | null {
  if (!isAllowedChatAttachmentAsset(asset)) return '不支持的文件格式';
  return asset.fileSize > CHAT_ATTACHMENT_MAX_SIZE_BYTES
    ? `每个附件不超过 ${CHAT_ATTACHMENT_MAX_MB}MB`
    : null;
}

export function toAttachment(
  asset: ComposerAsset,
  owner: { userId: string; chatId: number },
  index: number,
  now: number,
): ComposerAttachment {
  const extension = inferAttachmentExtension(asset);
  const mime_type = normalizeAttachmentMimeType(asset, extension);
  const name = buildChatAttachmentObjectName(extension, index, now);
  const key = `${ATTACHMENT_BUCKET}/${owner.userId}/${owner.chatId}/${name}`;
  return {
    // Also the attachment's id, so it must not be empty.
    localUri: asset.uri || `${key}-${index}`,
    uri: asset.uri,
    mime_type,
    key,
    file: asset.file,
    uploadStatus: 'uploading',
    progress: 0,
    displayName: resolveAttachmentDisplayName(asset.fileName, extension),
    fileSize: asset.fileSize,
    kind: isImageAttachment(mime_type, extension) ? 'image' : 'file',
  };
}
