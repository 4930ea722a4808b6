import { isRecord } from '@/platform/is-record';
import { parseJsonObject } from '@/platform/json-object';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { fieldsMerger, createListMerger, textMerger } from './merge-drafts';
import { runInOrder } from './persist-drafts';
import { getGlobalStorageManager } from './storage-factory';

const PLACE = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;
const { replace: joinLists } = createListMerger<Record<string, unknown[]>>();

/** Both of two entries, or nothing where their kind does not allow it. */
function join(there: unknown, moved: unknown): unknown {
  if (typeof there === 'string' && typeof moved === 'string')
    return textMerger.replace(there, undefined, moved);
  if (!isRecord(there) || !isRecord(moved)) return undefined;
  const values = [...Object.values(there), ...Object.values(moved)];
  if (values.every(Array.isArray))
    return joinLists(there as Record<string, unknown[]>, undefined, moved as Record<string, unknown[]>);
  if (!values.every((value) => typeof value === 'string')) return undefined;
  return fieldsMerger.replace(there as Record<string, string>, undefined, moved as Record<string, string>);
}

/**
 * Moves what was begun in one account to the account that it was merged into. Keepers of the other account that start from now on
 * read their entries afterwards.
 */
export const transferDrafts = (from: string, to: string): Promise<void> =>
  runInOrder(async () => {
    const storage = getGlobalStorageManager();
    const keys = await storage.getAllKeys();
    for (const key of keys) {
      const target = key
        .split('_')
        .map((part) => (part === from ? to : part))
        .join('_');
      const moved = target === key ? null : await storage.get(key, PLACE);
      if (moved === null) continue;
      const there = keys.includes(target) ? await storage.get(target, PLACE) : null;
      const next = there === null ? moved : join(there, moved);
      if (next === undefined) continue;
      await storage.set(target, next, { ...PLACE, ...(await expiryOf(key)) });
      await storage.remove(key, PLACE);
    }
  });

/** What is kept for a month does not stay longer because it was moved. */
async function expiryOf(key: string): Promise<{ expires?: number }> {
  const storage = getGlobalStorageManager();
  const text = await storage.getAdapter().getItem(storage.getKeyManager().generateKey(key, PLACE.namespace));
  const expires = parseJsonObject(text)?.['expires'];
  return typeof expires === 'number' ? { expires } : {};
}
