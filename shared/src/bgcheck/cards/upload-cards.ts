import { uploadFile, type ApiResult } from '@/core/http';
import {
  buildChatAttachmentObjectName,
  inferAttachmentExtension,
  normalizeAttachmentMimeType,
  type ComposerAsset,
} from '@/design/values/attachments';
import type { BackgroundCheckCardFile } from '../types';

const BUCKET = 'chat-image';

/** Uploaded files with their user, so that a retry after a failure uploads only the rest. */
const uploaded = new WeakMap<File, { userId: string; stored: BackgroundCheckCardFile }>();

/** Uploads images of business cards one after the other; stops at the first failure. */
export async function uploadBackgroundCheckCardFiles(
  images: readonly ComposerAsset[],
  userId: string,
): Promise<ApiResult<BackgroundCheckCardFile[]>> {
  const now = Date.now();
  const files: BackgroundCheckCardFile[] = [];
  for (const [index, image] of images.entries()) {
    const previous = uploaded.get(image.file);
    if (previous?.userId === userId) {
      files.push(previous.stored);
      continue;
    }
    const extension = inferAttachmentExtension(image) || 'jpg';
    const contentType = normalizeAttachmentMimeType(image, extension);
    const path = `${userId}/background-check/${now}/${buildChatAttachmentObjectName(extension, index, now)}`;
    // Sequential, since large images would slow each other down.
    const response = await uploadFile({
      bucket: BUCKET,
      path,
      file: image.file,
      contentType,
      options: { cacheControl: '3600', upsert: true },
    });
    if (response.error !== undefined)
      return { ...response, error: response.error || '名片上传失败，请稍后重试' };
    const name = image.fileName.trim();
    const card = {
      key: `${BUCKET}/${path}`,
      mime_type: contentType,
      ...(name ? { origin_file_name: name } : {}),
    };
    uploaded.set(image.file, { userId, stored: card });
    files.push(card);
  }
  return { data: files, status: 200 };
}
