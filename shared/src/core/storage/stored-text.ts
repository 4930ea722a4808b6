import type { EffectiveOptions } from './storage-config';
import { deserializeStorageItem, serializeStorageItem, unexpired, type StorageItem } from './storage-item';

/** Stores a text without further options as it is, everything else as a JSON record. */
export function toStoredText(value: unknown, options: EffectiveOptions): string {
  const bare = typeof value === 'string' && !options.encrypt && !options.compress && !options.expires;
  return bare ? value : serializeStorageItem(value, options);
}

const parseRecord = (text: string): StorageItem | null => {
  if (!text.trimStart().startsWith('{')) return null;
  try {
    const parsed = JSON.parse(text) as StorageItem;
    return Object.hasOwn(parsed, 'value') ? parsed : null;
  } catch {
    return null;
  }
};

/** Returns the value of a stored text, or null when it has expired or cannot be read with these options. */
export function fromStoredText(text: string, options: EffectiveOptions): { value: unknown } | null {
  if (options.encrypt || options.compress) return deserializeStorageItem(text, options);
  const item = parseRecord(text);
  return item ? unexpired(item, options) : { value: text };
}
