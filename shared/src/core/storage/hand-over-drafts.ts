import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { getGlobalStorageManager } from './storage-factory';

const PLACE = { namespace: STORAGE_NAMESPACES.DRAFT, type: 'local' } as const;

/** Two accounts have become one: what was begun in the one that is gone, the user finds in the other. */
export async function handOverDrafts(from: string, to: string): Promise<void> {
  const storage = getGlobalStorageManager();
  const keys = await storage.getAllKeys();
  const moves = keys.flatMap((key) => {
    const target = key
      .split('_')
      .map((part) => (part === from ? to : part))
      .join('_');
    return target === key || keys.includes(target) ? [] : [[key, target] as const];
  });
  for (const [key, target] of moves) {
    const begun = await storage.get(key, PLACE);
    if (begun === null) continue;
    await storage.set(target, begun, PLACE);
    await storage.remove(key, PLACE);
  }
}
