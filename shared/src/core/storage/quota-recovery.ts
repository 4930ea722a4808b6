import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import type { StorageKeyManagerImpl } from './keys';
import type { StorageAdapter } from './storage-adapter';
import type { EffectiveOptions } from './storage-config';
import { isQuotaExceeded } from './storage-error';

/**
 * Namespaces that no service can restore. `requests`, `outreach` and, until February 2027, `checks` record requests whose
 * outcome is unknown: if they are lost, work is paid for again, and companies of a pool are never started. `checks` also has the
 * text that a guest has typed.
 */
const IRREPLACEABLE: readonly (string | undefined)[] = [
  STORAGE_NAMESPACES.AUTH,
  STORAGE_NAMESPACES.DRAFT,
  'requests',
  'checks',
  'outreach',
];

/** Makes room by removing the largest entries, never those of `IRREPLACEABLE`. */
export async function reclaimSpace(
  adapter: StorageAdapter,
  keys: StorageKeyManagerImpl,
  writing: string,
  needed: number,
): Promise<number> {
  const candidates: { key: string; size: number }[] = [];
  try {
    for (const key of await adapter.getAllKeys()) {
      const parsed = key === writing ? null : keys.tryParseKey(key);
      if (!parsed || IRREPLACEABLE.includes(parsed.namespace)) continue;
      const text = await adapter.getItem(key).catch(() => null);
      if (text) candidates.push({ key, size: text.length + key.length });
    }
  } catch (error) {
    console.warn('[StorageManager] Failed to reclaim storage space:', error);
    return 0;
  }
  let reclaimed = 0;
  for (const { key, size } of candidates.toSorted((one, other) => other.size - one.size)) {
    if (reclaimed >= needed) break;
    try {
      await adapter.removeItem(key);
      reclaimed += size;
    } catch (error) {
      console.warn(`[StorageManager] Failed to reclaim storage key "${key}":`, error);
    }
  }
  if (reclaimed > 0) {
    console.warn(`[StorageManager] Storage quota exceeded; reclaimed ~${reclaimed} chars of cache`);
  }
  return reclaimed;
}

/**
 * Moves an entry to `sessionStorage`. The older persistent value must go, because reads would find it first;
 * it is restored when `sessionStorage` is full too.
 */
async function writeToSession(
  adapter: StorageAdapter,
  fullKey: string,
  text: string,
  options: EffectiveOptions,
) {
  const older = await adapter.getItem(fullKey);
  await adapter.removeItem(fullKey);
  try {
    await adapter.setItem(fullKey, text, { ...options, type: 'session' });
  } catch (error) {
    if (older !== null) await adapter.setItem(fullKey, older, options).catch(() => undefined);
    throw error;
  }
  console.warn(`[StorageManager] Storage quota exceeded; auth key "${fullKey}" written to the session store`);
}

/** Makes room and writes a value. Entries of the session may fall back to `sessionStorage`. */
export async function writeToFullStore(
  adapter: StorageAdapter,
  keys: StorageKeyManagerImpl,
  fullKey: string,
  text: string,
  options: EffectiveOptions,
): Promise<void> {
  await reclaimSpace(adapter, keys, fullKey, text.length);
  try {
    await adapter.setItem(fullKey, text, options);
  } catch (error) {
    if (!isQuotaExceeded(error) || options.namespace !== STORAGE_NAMESPACES.AUTH) throw error;
    await writeToSession(adapter, fullKey, text, options);
  }
}
