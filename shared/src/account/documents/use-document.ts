import { getLatestDocumentationByKey, type ApiResult } from '@/core/http';
import { useReading, type Reading } from '@/core/reading';
import { getGlobalStorageManager } from '@/core/storage';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';

const KEPT = { namespace: STORAGE_NAMESPACES.CACHE };
const nameOf = (key: string): string => `document.${key}`;

async function readLatest(key: string): Promise<ApiResult<string>> {
  const answer = await getLatestDocumentationByKey(key);
  if (answer.error !== undefined) {
    console.error(`The document ${key} could not be read:`, answer.error);
    return answer;
  }
  const text = answer.data.content ?? '';
  // The storage has logged a failure; the text is on the screen all the same.
  if (text)
    void getGlobalStorageManager()
      .set(nameOf(key), text, KEPT)
      .catch(() => undefined);
  return { ...answer, data: text };
}

async function readKept(key: string): Promise<ApiResult<string>> {
  const text = await getGlobalStorageManager().get(nameOf(key), KEPT);
  return typeof text === 'string' ? { data: text, status: 200 } : { error: 'never read', status: 404 };
}

/** The service's latest text. While it cannot be had, the one that this device read last. */
export function useDocument(key: string): Reading<string> {
  const latest = useReading(['document', key], () => readLatest(key), { forGuests: true });
  const kept = useReading(latest.failure ? ['kept document', key] : null, () => readKept(key), {
    forGuests: true,
  });
  return { ...latest, data: latest.data ?? kept.data };
}
