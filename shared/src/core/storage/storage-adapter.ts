import type { StorageOptions } from './storage-item';

/**
 * The platform's store behind the manager. Methods fail with storage errors; `STORAGE_QUOTA_EXCEEDED` means
 * full.
 */
export interface StorageAdapter {
  /** Returns the stored text unchanged. */
  getItem(fullKey: string): Promise<string | null>;
  setItem(fullKey: string, text: string, options?: StorageOptions): Promise<void>;
  /** Removes the key from every store that the adapter uses. */
  removeItem(fullKey: string): Promise<void>;
  /** Removes the entry atomically, if it still holds this text. */
  removeItemIfUnchanged?(fullKey: string, text: string): Promise<boolean>;
  clear(): Promise<void>;
  getAllKeys(): Promise<string[]>;
  /** The number of characters stored, keys and values. */
  getSize(): Promise<number>;
  supports(type: string): boolean;
}
