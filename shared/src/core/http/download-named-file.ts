import { UNKNOWN_MIME_TYPE } from '@/platform/mime';
import { currentSession, SESSION_ENDED } from '../session/current-session';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { FILE_TIMEOUT_MS } from '../timeouts';
import { refusal, REFUSED, type ApiResult, type FailedResult } from './api-result';
import { WEB_API_BASE_URL } from './base-addresses';
import { withQuery, type Query } from './query';
import { isPageInsteadOf } from './web-page';

export interface DownloadedFile {
  data: ArrayBuffer;
  contentType: string;
  filename?: string | undefined;
}

const NAMED = /filename\*=UTF-8''([^;]+)|filename=(?:"((?:\\.|[^"\\])+)"|([^";]+))/i;

/** Reads the first file name in a "Content-Disposition" header. If it cannot be decoded, it is returned as it is. */
export function readFilename(disposition: string | null): string | undefined {
  const [, encoded, quoted, plain] = NAMED.exec(disposition ?? '') ?? [];
  const written = (encoded ?? quoted?.replaceAll(/\\(["\\])/g, '$1') ?? plain)?.trim();
  try {
    return written && decodeURIComponent(written);
  } catch {
    return written;
  }
}

/** Without a reason from the service, the error shows the status. */
const readRefusal = async (response: Response): Promise<FailedResult> => {
  const refused = refusal(await response.json().catch(() => null), response.status);
  return refused.error === REFUSED ? { ...refused, error: `${REFUSED} (${response.status})` } : refused;
};

const NO_CONNECTION = '网络错误，请稍后重试';

async function download(
  path: string,
  query: Query,
  expectedType?: string,
): Promise<ApiResult<DownloadedFile>> {
  try {
    const token = await getGlobalAuthTokenStorage().getAccessToken();
    const response = await fetch(WEB_API_BASE_URL + withQuery(path, query), {
      headers: token ? { Authorization: `Bearer ${token}` } : {},
      signal: AbortSignal.timeout(FILE_TIMEOUT_MS),
    });
    const { status, headers } = response;
    if (!response.ok) return await readRefusal(response);
    if (isPageInsteadOf(expectedType, response)) return { error: NO_CONNECTION, status: 0 };
    return {
      data: {
        data: await response.arrayBuffer(),
        contentType: headers.get('Content-Type') || expectedType || UNKNOWN_MIME_TYPE,
        filename: readFilename(headers.get('Content-Disposition')),
      },
      status,
    };
  } catch (error) {
    console.error('A file could not be downloaded:', error);
    return { error: NO_CONNECTION, status: 0 };
  }
}

/** Downloads a file that the service names in a header, which `apiCall` would not return. A 401 does not end the session. */
export const downloadNamedFile = (...request: Parameters<typeof download>): ReturnType<typeof download> =>
  currentSession().until(download(...request), SESSION_ENDED);
