import { apiCall, readBody, type ApiResult } from '@/core/http';
import { loadedData, useReading, withData, type Reading } from '@/core/reading';
import { getGlobalStorageManager } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';

const CACHE = { namespace: STORAGE_NAMESPACES.CACHE };
const cacheKey = (key: string): string => `document.${key}`;

async function getLatestDocumentationByKey(key: string): Promise<ApiResult<string>> {
  const response = readBody(
    await apiCall<{ data?: { content?: string } }>('/documentation', { isAnonymous: true }, { key }),
    ({ data }) => data,
  );
  if (response.error !== undefined) {
    console.error(`The document ${key} could not be read:`, response.error);
    return response;
  }
  const text = response.data.content ?? '';
  // The storage logs failures itself.
  if (text)
    void getGlobalStorageManager()
      .set(cacheKey(key), text, CACHE)
      .catch(() => undefined);
  return { ...response, data: text };
}

async function readCached(key: string): Promise<ApiResult<string>> {
  const text = await getGlobalStorageManager().get(cacheKey(key), CACHE);
  return typeof text === 'string' ? { data: text, status: 200 } : { error: 'never read', status: 404 };
}

/** A legal text, such as the terms of use: the latest one, or the version stored on the device if the service fails. */
export function useDocument(key: string): Reading<string> {
  const latest = useReading(['document', key], () => getLatestDocumentationByKey(key), { forGuests: true });
  const cached = useReading(latest.failure ? ['cached document', key] : null, () => readCached(key), {
    forGuests: true,
  });
  return withData(latest, loadedData(latest) ?? loadedData(cached));
}
