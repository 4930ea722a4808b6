import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { apiCall } from './api-call';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { buildStorageUploadUrl, objectPath } from './object-paths';

export interface ObjectUploadRequest {
  bucket: string;
  path: string;
  file: Blob;
  /** Instead of the file's own type. */
  contentType?: string;
  options?: { cacheControl?: string; upsert?: boolean };
  /** Whole percentages; `uploadFileWithProgress` only. */
  onProgress?: (percent: number) => void;
}
export type ObjectTransferResult<Data = unknown> =
  | { success: true; data?: Data; error?: undefined }
  | { success: false; data?: undefined; error: string };

const uploadHeaders = ({ file, contentType, options }: ObjectUploadRequest): Record<string, string> => ({
  'Content-Type': contentType || file.type || 'application/octet-stream',
  ...(options?.cacheControl ? { 'Cache-Control': options.cacheControl } : {}),
});
const refused = (status: number): string => `上传失败，状态码: ${status}`;
const isStored = (status: number): boolean => status === 200 || status === 201;

export async function downloadFile(object: {
  bucket: string;
  path: string;
}): Promise<ObjectTransferResult<ArrayBuffer>> {
  const path = objectPath(object.bucket, object.path);
  const { status, data, error } = await apiCall<ArrayBuffer>(path, { method: 'GET' }, undefined, 'storage');
  return status === 200 && data ? { success: true, data } : { success: false, error: error ?? '下载失败' };
}

export async function uploadFile(request: ObjectUploadRequest): Promise<ObjectTransferResult> {
  const { status, data, error } = await apiCall(
    objectPath(request.bucket, request.path),
    { method: 'POST', headers: uploadHeaders(request), body: request.file },
    request.options?.upsert ? { upsert: true } : undefined,
    'storage',
  );
  return isStored(status) ? { success: true, data } : { success: false, error: error ?? refused(status) };
}

export async function uploadFileWithProgress(request: ObjectUploadRequest): Promise<ObjectTransferResult> {
  const { bucket, path, options, onProgress } = request;
  if (typeof XMLHttpRequest === 'undefined') {
    onProgress?.(0);
    const result = await uploadFile(request);
    if (result.success) onProgress?.(100);
    return result;
  }
  try {
    const token = await getGlobalAuthTokenStorage().getAccessToken();
    if (!token) return { success: false, error: 'Authentication required' };
    const address = buildStorageUploadUrl(bucket, path, options?.upsert);
    const headers = { ...uploadHeaders(request), ...(await getCachedDeviceInfoHeaders()) };
    return await post(address, request, { Authorization: `Bearer ${token}`, ...headers });
  } catch (failure) {
    console.error('上传文件失败:', failure);
    return { success: false, error: (failure as Error).message || '上传失败' };
  }
}

function post(
  address: string,
  { file, onProgress }: ObjectUploadRequest,
  headers: Record<string, string>,
): Promise<ObjectTransferResult> {
  return new Promise((resolve) => {
    const request = new XMLHttpRequest();
    request.open('POST', address);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) => {
      // Everything sent is not yet everything stored: the last step belongs to the answer.
      if (lengthComputable) onProgress?.(Math.min(99, Math.max(0, Math.round((loaded / total) * 100))));
    });
    request.addEventListener('load', () => {
      if (!isStored(request.status)) return resolve({ success: false, error: refused(request.status) });
      onProgress?.(100);
      resolve({ success: true, data: parsed(request.responseText) });
    });
    for (const end of ['error', 'abort', 'timeout'] as const) {
      request.addEventListener(end, () => resolve({ success: false, error: '上传失败' }));
    }
    request.send(file);
  });
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
