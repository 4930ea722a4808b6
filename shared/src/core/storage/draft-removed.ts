import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { getGlobalStorageManager } from './storage-factory';

/** Hears which drafts another window takes off the device, and what stood there; gives the way to stop. */
export function onDraftRemoved(
  prefix: () => string,
  listener: (name: string, was: string) => void,
): () => void {
  const hear = ({ key, oldValue, newValue }: StorageEvent) => {
    const entry = key && getGlobalStorageManager().getKeyManager().tryParseKey(key);
    if (!entry || !oldValue || newValue !== null || entry.namespace !== STORAGE_NAMESPACES.DRAFT) return;
    if (entry.key.startsWith(prefix())) listener(entry.key.slice(prefix().length), oldValue);
  };
  window.addEventListener('storage', hear);
  return () => window.removeEventListener('storage', hear);
}
