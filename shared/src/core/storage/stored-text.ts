import type { EffectiveOptions } from './storage-config';
import { deserializeStorageItem, serializeStorageItem, unexpired, type StorageItem } from './storage-item';

/** A text without any extra is stored bare; everything else as a record. */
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

/** What a stored text holds, or nothing when it has expired or cannot be read with these options. */
export function fromStoredText(text: string, options: EffectiveOptions): { value: unknown } | null {
  if (options.encrypt || options.compress) return deserializeStorageItem(text, options);
  const item = parseRecord(text);
  return item ? unexpired(item) : { value: text };
}
