import { WEB_API_BASE_URL } from '@/core/http';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { isPageInsteadOf } from '@/core/http/web-page';
import { FILE_TIMEOUT_MS } from '@/core/timeouts';
import { mimeTypeOfName } from '@/platform/mime';
import type { FileLibraryItem } from './types';

type Expected = Pick<FileLibraryItem, 'name' | 'mime'>;

/** Requests a file. Returns null if the request fails or the response is a web page instead of the file. */
export async function requestFile(
  path: string,
  { name, mime }: Expected,
  init: RequestInit = {},
): Promise<Response | null> {
  try {
    const token = await getGlobalAuthTokenStorage().getAccessToken();
    const headers = new Headers(init.headers);
    if (token) headers.set('Authorization', `Bearer ${token}`);
    const response = await fetch(WEB_API_BASE_URL.replace(/\/$/, '') + path, {
      signal: AbortSignal.timeout(FILE_TIMEOUT_MS),
      ...init,
      headers,
    });
    return response.ok && !isPageInsteadOf(mimeTypeOfName(name) ?? mime, response) ? response : null;
  } catch (error) {
    console.error('A file could not be read:', error);
    return null;
  }
}

/** Downloads a stored file with its media type. */
export async function fetchFileBlob(fileId: number, file: Expected): Promise<Blob | null> {
  const response = await requestFile(`/files/${encodeURIComponent(fileId)}/download`, file);
  return (await response?.blob().catch(() => null)) ?? null;
}
