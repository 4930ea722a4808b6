import { holdPage } from '@/platform/hold-page';
import { CHANGE_LIMIT, FILE_LIMIT } from '../time-limits';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { apiCall } from './api-call';
import { withFallbackError, refusal, type ApiResult } from './api-result';
import { baseAddress, type RequestTarget } from './base-addresses';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { objectPath } from './object-paths';
import { withQuery, type Query } from './query';
import { checkAndHandleToken } from './session-check';
import { isWebPage } from './web-page';

/** What an upload says whose connection broke off. */
export const UPLOAD_BROKEN = '上传失败';

export interface UploadOptions {
  query?: Query | undefined;
  target?: RequestTarget;
  headers?: Record<string, string>;
  /** Bytes that have gone out, and all there are. */
  onProgress?: (sent: number, total: number) => void;
  /** Calls it off for as long as something has still to go out: the service has had nothing to act on. */
  signal?: AbortSignal;
}

/**
 * POSTs a file, or a form with files, and tells how much of it has gone out. It may take as long as it needs, but ends
 * when nothing has moved for two minutes. A refusal leaves the session alone: what was chosen must not be lost.
 */
export async function sendWithProgress<Data = unknown>(
  path: string,
  body: Blob | FormData,
  { query, target = 'web', headers, onProgress, signal }: UploadOptions = {},
): Promise<ApiResult<Data>> {
  if (typeof XMLHttpRequest === 'undefined') {
    onProgress?.(0, 0);
    const request = { method: 'POST', body, timeLimit: FILE_LIMIT, ...(headers ? { headers } : {}) };
    return apiCall<Data>(path, request, query, target);
  }
  try {
    const token = (await checkAndHandleToken()) && (await getGlobalAuthTokenStorage().getAccessToken());
    if (!token) return { error: 'Authentication required', status: 401 };
    const all = { Authorization: `Bearer ${token}`, ...headers, ...(await getCachedDeviceInfoHeaders()) };
    return await post<Data>(baseAddress(target) + withQuery(path, query), body, all, onProgress, signal);
  } catch (failure) {
    console.error('上传文件失败:', failure);
    return { error: (failure as Error).message || UPLOAD_BROKEN, status: 500 };
  }
}

function post<Data>(
  address: string,
  content: Blob | FormData,
  headers: Record<string, string>,
  onProgress: UploadOptions['onProgress'],
  signal: UploadOptions['signal'],
): Promise<ApiResult<Data>> {
  return new Promise((resolve) => {
    if (signal?.aborted) return resolve({ error: UPLOAD_BROKEN, status: 500 });
    const request = new XMLHttpRequest();
    request.open('POST', address);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    // What has gone out so far would be lost with the page.
    const letGo = holdPage();
    let stalled: ReturnType<typeof setTimeout>;
    const keepWaiting = () => {
      clearTimeout(stalled);
      stalled = setTimeout(() => request.abort(), CHANGE_LIMIT);
    };
    const settle = (answer: ApiResult<Data>) => {
      clearTimeout(stalled);
      letGo();
      resolve(answer);
    };
    request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) => {
      keepWaiting();
      if (lengthComputable) onProgress?.(loaded, total);
    });
    request.addEventListener('load', () => {
      const { status } = request;
      const body = parsed(request.responseText);
      const isFromElsewhere = body === undefined && isWebPage(request.getResponseHeader('content-type'));
      if (status < 300 && isFromElsewhere) return settle({ error: UPLOAD_BROKEN, status: 500 });
      settle(status >= 200 && status < 300 ? { data: body as Data, status } : refusal(body, status));
    });
    for (const end of ['error', 'abort'] as const) {
      request.addEventListener(end, () => settle({ error: UPLOAD_BROKEN, status: 500 }));
    }
    const callOff = () => request.abort();
    signal?.addEventListener('abort', callOff);
    request.upload.addEventListener('load', () => signal?.removeEventListener('abort', callOff));
    keepWaiting();
    request.send(content);
  });
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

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

const uploaded = (answer: ApiResult): ApiResult =>
  withFallbackError(answer, `上传失败，状态码: ${answer.status}`);

const uploadHeaders = ({ file, contentType, options }: ObjectUploadRequest): Record<string, string> => ({
  'Content-Type': contentType || file.type || 'application/octet-stream',
  ...(options?.cacheControl ? { 'Cache-Control': options.cacheControl } : {}),
});
const uploadQuery = ({ options }: ObjectUploadRequest) => (options?.upsert ? { upsert: true } : undefined);

export async function uploadFile(request: ObjectUploadRequest): Promise<ApiResult> {
  const path = objectPath(request.bucket, request.path);
  const init = { method: 'POST', headers: uploadHeaders(request), body: request.file, timeLimit: FILE_LIMIT };
  return uploaded(await apiCall(path, init, uploadQuery(request), 'storage'));
}

export async function uploadFileWithProgress(request: ObjectUploadRequest): Promise<ApiResult> {
  const { bucket, path, file, onProgress } = request;
  const answer = await sendWithProgress(objectPath(bucket, path), file, {
    target: 'storage',
    query: uploadQuery(request),
    headers: uploadHeaders(request),
    // Everything sent is not yet everything stored: the last step belongs to the answer.
    onProgress: (sent, total) => onProgress?.(Math.min(99, Math.round((sent / (total || 1)) * 100))),
  });
  if (answer.error === undefined) onProgress?.(100);
  return uploaded(answer);
}
