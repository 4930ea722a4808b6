import { FILE_LIMIT } from '../time-limits';
import { apiCall } from './api-call';
import { withFallbackError, type ApiResult } from './api-result';
import { objectPath } from './object-paths';

/** Apart from the uploads: the first screen reads the user's picture, and sends nothing. */
export async function downloadFile(object: {
  bucket: string;
  path: string;
}): Promise<ApiResult<ArrayBuffer>> {
  const path = objectPath(object.bucket, object.path);
  return withFallbackError(
    await apiCall<ArrayBuffer>(path, { timeLimit: FILE_LIMIT }, null, 'storage'),
    '下载失败',
  );
}
