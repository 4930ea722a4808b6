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
  /** Receives integer percentages; only used by `uploadFileWithProgress`. */
  onProgress?: (percent: number) => void;
}

const uploaded = (response: ApiResult): ApiResult =>
  withFallbackError(response, `上传失败，状态码: ${response.status}`);

const uploadHeaders = ({ file, contentType, options }: ObjectUploadRequest): Record<string, string> => ({
  'Content-Type': contentType || file.type || 'application/octet-stream',
  ...(options?.cacheControl ? { 'Cache-Control': options.cacheControl } : {}),
});
const uploadQuery = ({ options }: ObjectUploadRequest) => (options?.upsert ? { upsert: true } : undefined);

/** A file that is uploaded again gets another path, and the first one is not used. */
const store = (request: ObjectUploadRequest, options: Pick<ChangeOptions<unknown>, 'timeoutMs' | 'upload'>) =>
  sendChange('POST', objectPath(request.bucket, request.path), request.file, 'free', {
    target: 'storage',
    query: uploadQuery(request),
    headers: uploadHeaders(request),
    ...options,
  });

export const uploadFile = async (request: ObjectUploadRequest): Promise<ApiResult> =>
  uploaded(await store(request, { timeoutMs: FILE_TIMEOUT_MS }));

export async function uploadFileWithProgress(request: ObjectUploadRequest): Promise<ApiResult> {
  const { onProgress } = request;
  const response = await store(request, {
    upload: {
      // 100 % is only reported once the service has stored the file.
      onProgress: (sent, total) => onProgress?.(Math.min(99, Math.round((sent / (total || 1)) * 100))),
    },
  });
  if (response.error === undefined) onProgress?.(100);
  return uploaded(response);
}
