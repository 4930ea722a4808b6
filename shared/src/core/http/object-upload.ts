import { UNKNOWN_MIME_TYPE } from '@/platform/mime';
import { FILE_TIMEOUT_MS } from '../timeouts';
import { withFallbackError, type ApiResult } from './api-result';
import { sendChange, type ChangeOptions } from './change';
import { objectPath } from './object-paths';

interface ObjectUploadRequest {
  bucket: string;
  path: string;
  file: Blob;
  /** Overrides the file's own type. */
  contentType?: string;
  options?: { cacheControl?: string; upsert?: boolean };
}

async function upload(
  { bucket, path, file, contentType, options: { cacheControl, upsert } = {} }: ObjectUploadRequest,
  more: Pick<ChangeOptions<unknown>, 'timeoutMs' | 'upload'>,
): Promise<ApiResult> {
  // A lost response does not matter, because the file can be uploaded again.
  const response = await sendChange('POST', objectPath(bucket, path), file, 'bestEffort', {
    target: 'storage',
    query: upsert ? { upsert } : null,
    headers: {
      'Content-Type': contentType || file.type || UNKNOWN_MIME_TYPE,
      ...(cacheControl && { 'Cache-Control': cacheControl }),
    },
    ...more,
  });
  return withFallbackError(response, `上传失败，状态码: ${response.status}`);
}

export const uploadFile = (object: ObjectUploadRequest): Promise<ApiResult> =>
  upload(object, { timeoutMs: FILE_TIMEOUT_MS });

interface UploadWithProgress extends ObjectUploadRequest {
  /** Receives integer percentages; 100 only once the service has stored the file. */
  onProgress?: (percent: number) => void;
}
export async function uploadFileWithProgress({
  onProgress,
  ...object
}: UploadWithProgress): Promise<ApiResult> {
  const response = await upload(object, {
    upload: {
      onProgress: (sent, total) => onProgress?.(Math.min(99, Math.round((sent / (total || 1)) * 100))),
    },
  });
  if (response.error === undefined) onProgress?.(100);
  return response;
}
