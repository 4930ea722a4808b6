import { WEB_API_BASE_URL } from '@/core/http';
import { isPageInsteadOf } from '@/core/http/web-page';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { currentSession } from '@/core/session/current-session';
import { FILE_TIMEOUT_MS } from '@/core/timeouts';
import { mimeTypeOfName } from '@/platform/mime';
import type { FileLibraryItem } from './types';

type Expected = Pick<FileLibraryItem, 'name' | 'mime'>;

interface StoredFile {
  content: Blob;
  headers: Headers;
}

async function download(
  path: string,
  { name, mime }: Expected,
  init: RequestInit = {},
): Promise<StoredFile | null> {
  try {
    const token = await getGlobalAuthTokenStorage().getAccessToken();
    const headers = new Headers(init.headers);
    if (token) headers.set('Authorization', `Bearer ${token}`);
    const response = await fetch(WEB_API_BASE_URL.replace(/\/$/, '') + path, {
      signal: AbortSignal.timeout(FILE_TIMEOUT_MS),
      ...init,
      headers,
    });
    if (!response.ok || isPageInsteadOf(mimeTypeOfName(name) ?? mime, response)) return null;
    return { content: await response.blob(), headers: response.headers };
  } catch (error) {
    console.error('A file could not be read:', error);
    return null;
  }
}

/**
 * Requests a file. Returns null if the request fails, if a web page arrives instead of the file, or if the user signs out
 * meanwhile.
 */
export const requestFile = (...request: Parameters<typeof download>): Promise<StoredFile | null> =>
  currentSession().until(download(...request), null);

/** Downloads a stored file with its media type. */
export const fetchFileBlob = async (fileId: number, file: Expected): Promise<Blob | null> =>
  (await requestFile(`/files/${encodeURIComponent(fileId)}/download`, file))?.content ?? null;
