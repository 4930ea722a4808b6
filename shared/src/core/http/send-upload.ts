import { preventPageClose } from '@/platform/prevent-page-close';
import { CHANGE_TIMEOUT_MS, FILE_TIMEOUT_MS } from '../timeouts';
import { currentSession, SESSION_ENDED } from '../session/current-session';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { isRefusal, refusal, type ApiResult } from './api-result';
import { baseAddress, type RequestTarget } from './base-addresses';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { withQuery, type Query } from './query';
import { sendRequest } from './send-request';
import { checkAndHandleToken } from './session-check';
import { isWebPage } from './web-page';

/** The error text of an upload that was cancelled, or whose connection broke. */
export const UPLOAD_BROKEN = '上传失败';

export interface UploadOptions {
  query?: Query | null | undefined;
  target?: RequestTarget | undefined;
  headers?: Record<string, string>;
  /** Receives the bytes sent and the total. */
  onProgress?: ((sent: number, total: number) => void) | undefined;
  /** Cancels the upload until everything has been sent; after that the service may already act on it. */
  signal?: AbortSignal | null | undefined;
}

/**
 * Uploads a file or a form with files and reports the progress. There is no time limit, but the upload ends
 * after two minutes without progress. A 401 does not end the session, so that the user keeps the selected
 * files.
 */
export async function sendWithProgress<Data = unknown>(
  path: string,
  body: Blob | FormData,
  { query, target = 'web', headers, onProgress, signal }: UploadOptions = {},
): Promise<ApiResult<Data>> {
  // Some phones offer no upload with progress.
  if (typeof XMLHttpRequest === 'undefined') {
    onProgress?.(0, 0);
    const request = { method: 'POST', body, timeoutMs: FILE_TIMEOUT_MS, ...(headers ? { headers } : {}) };
    return sendRequest<Data>(path, { ...request, query, target });
  }
  const session = currentSession();
  try {
    const token = (await checkAndHandleToken()) && (await getGlobalAuthTokenStorage().getAccessToken());
    if (!token) return SESSION_ENDED;
    const allHeaders = {
      Authorization: `Bearer ${token}`,
      ...headers,
      ...(await getCachedDeviceInfoHeaders()),
    };
    const address = baseAddress(target) + withQuery(path, query ?? {});
    return await session.until(post<Data>(address, body, allHeaders, onProgress, signal), SESSION_ENDED);
  } catch (error) {
    console.error('上传文件失败:', error);
    return { error: (error as Error).message || UPLOAD_BROKEN, status: 500 };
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
    // Asks before the page closes, which would end the upload.
    const releasePage = preventPageClose();
    let stallTimer: ReturnType<typeof setTimeout>;
    const resetStallTimer = () => {
      clearTimeout(stallTimer);
      stallTimer = setTimeout(() => request.abort(), CHANGE_TIMEOUT_MS);
    };
    const settle = (response: ApiResult<Data>) => {
      clearTimeout(stallTimer);
      releasePage();
      resolve(response);
    };
    request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) => {
      resetStallTimer();
      if (lengthComputable) onProgress?.(loaded, total);
    });
    request.addEventListener('load', () => {
      const { status } = request;
      const body = parsed(request.responseText);
      const isProxyPage = body === undefined && isWebPage(request.getResponseHeader('content-type'));
      if (status < 300 && isProxyPage) return settle({ error: UPLOAD_BROKEN, status: 500 });
      const isOk = status >= 200 && status < 300;
      settle(isOk && !isRefusal(body) ? { data: body as Data, status } : refusal(body, isOk ? 400 : status));
    });
    for (const end of ['error', 'abort'] as const) {
      request.addEventListener(end, () => settle({ error: UPLOAD_BROKEN, status: 500 }));
    }
    const abort = () => request.abort();
    signal?.addEventListener('abort', abort);
    request.upload.addEventListener('load', () => signal?.removeEventListener('abort', abort));
    resetStallTimer();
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
