import { uploadFile, type ApiResult } from '@/core/http';
import {
  buildChatAttachmentObjectName,
  inferAttachmentExtension,
  normalizeAttachmentMimeType,
  type ComposerAsset,
} from '@/design/values/attachments';
import type { BackgroundCheckCardFile } from '../types';

const BUCKET = 'chat-image';

/** Stored already, and for whom: after a failure the rest alone has to go out. */
const known = new WeakMap<File, { userId: string; stored: BackgroundCheckCardFile }>();

/** Puts pictures of cards into storage, one after the other. The first that fails ends it. */
export async function uploadBackgroundCheckCardFiles(
  images: readonly ComposerAsset[],
  userId: string,
): Promise<ApiResult<BackgroundCheckCardFile[]>> {
  const now = Date.now();
  const files: BackgroundCheckCardFile[] = [];
  for (const [index, image] of images.entries()) {
    const before = known.get(image.file);
    if (before?.userId === userId) {
      files.push(before.stored);
      continue;
    }
    const extension = inferAttachmentExtension(image) || 'jpg';
    const contentType = normalizeAttachmentMimeType(image, extension);
    const path = `${userId}/background-check/${now}/${buildChatAttachmentObjectName(extension, index, now)}`;
    // Large pictures would take the line from each other.
    const stored = await uploadFile({
      bucket: BUCKET,
      path,
      file: image.file,
      contentType,
      options: { cacheControl: '3600', upsert: true },
    });
    if (stored.error !== undefined) return { ...stored, error: stored.error || '名片上传失败，请稍后重试' };
    const name = image.fileName.trim();
    const card = {
      key: `${BUCKET}/${path}`,
      mime_type: contentType,
      ...(name ? { origin_file_name: name } : {}),
    };
    known.set(image.file, { userId, stored: card });
    files.push(card);
  }
  return { data: files, status: 200 };
}
