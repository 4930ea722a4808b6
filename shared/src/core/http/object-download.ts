import { FILE_TIMEOUT_MS } from '../timeouts';
import { apiCall } from './api-call';
import { withFallbackError, type ApiResult } from './api-result';
import { objectPath } from './object-paths';

/** Downloads a stored file. Separate from the uploads, because the first screen only needs this. */
export async function downloadFile(object: {
  bucket: string;
  path: string;
}): Promise<ApiResult<ArrayBuffer>> {
  const path = objectPath(object.bucket, object.path);
  return withFallbackError(
    await apiCall<ArrayBuffer>(path, { target: 'storage', timeoutMs: FILE_TIMEOUT_MS }),
    '下载失败',
  );
}
