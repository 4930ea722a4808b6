import { isRecord } from '@/platform/is-record';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { fieldsMerger, createListMerger, textMerger } from './merge-drafts';
import { runInOrder } from './persist-drafts';
import { getGlobalStorageManager } from './storage-factory';

const OPTIONS = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;
const { replace: mergeLists } = createListMerger<Record<string, unknown[]>>();

/** Merges two drafts, or returns undefined where their kind cannot be merged. */
function merge(existing: unknown, moved: unknown): unknown {
  if (typeof existing === 'string' && typeof moved === 'string')
    return textMerger.replace(existing, undefined, moved);
  if (!isRecord(existing) || !isRecord(moved)) return undefined;
  const values = [...Object.values(existing), ...Object.values(moved)];
  if (values.every(Array.isArray))
    return mergeLists(existing as Record<string, unknown[]>, undefined, moved as Record<string, unknown[]>);
  if (!values.every((value) => typeof value === 'string')) return undefined;
  return fieldsMerger.replace(existing as Record<string, string>, undefined, moved as Record<string, string>);
}

/**
 * Moves the drafts of an account to the account that it was merged into. `persistDrafts` calls for the target
 * account that start from now on see the result.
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
      const moved = target === key ? null : await storage.get(key, OPTIONS);
      if (moved === null) continue;
      const existing = keys.includes(target) ? await storage.get(target, OPTIONS) : null;
      const next = existing === null ? moved : merge(existing, moved);
      if (next === undefined) continue;
      await storage.set(target, next, OPTIONS);
      await storage.remove(key, OPTIONS);
    }
  });
