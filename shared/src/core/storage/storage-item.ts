import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { SimpleCompression, SimpleCrypto } from './transforms';

/**
 * Where a value is stored: for the device, for this window, in memory (on the web also for this window), or ("secure") in the host's
 * encrypted file. Without such a file, a "secure" value is only encoded as Base64, and the caller must decode it.
 */
export type StorageType = 'local' | 'session' | 'secure' | 'memory';

export interface CookieAttributes {
  path?: string;
  domain?: string;
  sameSite?: string;
  secure?: boolean;
  httpOnly?: boolean;
}

export interface StorageOptions {
  namespace?: string;
  type?: StorageType;
  /** The value expires after this time. */
  expires?: Date | number;
  encrypt?: boolean;
  compress?: boolean;
  /** Also writes the value as a cookie; web pages only. */
  cookie?: CookieAttributes;
}

export interface StorageItem<Value = unknown> {
  value: Value;
  createdAt: number;
  updatedAt: number;
  type: StorageType;
  encrypted: boolean;
  compressed: boolean;
  version: string;
  expires?: number;
}

export function serializeStorageItem(value: unknown, options: StorageOptions = {}): string {
  const now = Date.now();
  const { expires, encrypt = false, compress = false } = options;
  const item: StorageItem = {
    // `undefined` would be dropped by JSON, and the record would read back as plain text.
    value: value === undefined ? null : value,
    createdAt: now,
    updatedAt: now,
    type: options.type ?? 'local',
    encrypted: encrypt,
    compressed: compress,
    version: '1.0.0',
    ...(expires === undefined ? {} : { expires: Number(expires) }),
  };
  const json = JSON.stringify(item);
  const short = compress ? SimpleCompression.compress(json) : json;
  return encrypt ? SimpleCrypto.encrypt(short) : short;
}

/** Returns the record, or null after its expiry. Drafts of earlier versions have one too, but never expire. */
export const unexpired = (item: StorageItem, { namespace }: StorageOptions): StorageItem | null =>
  item.expires && Date.now() > item.expires && namespace !== STORAGE_NAMESPACES.DRAFT ? null : item;

/** Returns null when the text cannot be parsed or has expired. */
export function deserializeStorageItem(text: string, options: StorageOptions = {}): StorageItem | null {
  try {
    const short = options.encrypt ? SimpleCrypto.decrypt(text) : text;
    const json = options.compress ? SimpleCompression.decompress(short) : short;
    return unexpired(JSON.parse(json) as StorageItem, options);
  } catch (error) {
    // A parser's message quotes the text, and stored values must not be logged.
    console.error('Failed to deserialize storage item:', (error as Error).name);
    return null;
  }
}

export function validateStorageOptions({ expires, namespace }: StorageOptions): boolean {
  if (expires instanceof Date && expires.getTime() < Date.now()) return false;
  return namespace === undefined || /^[\w-]+$/.test(namespace);
}
