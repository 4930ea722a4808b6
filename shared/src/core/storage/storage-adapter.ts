import type { StorageOptions } from './storage-item';

/** A store that the manager drives. Failures are storage errors; a full store says so by its code. */
export interface StorageAdapter {
  /** The stored text exactly as it was written. */
  getItem(fullKey: string): Promise<string | null>;
  setItem(fullKey: string, text: string, options?: StorageOptions): Promise<void>;
  /** The key leaves every place that the adapter keeps. */
  removeItem(fullKey: string): Promise<void>;
  /** Removes the entry in one step and only while it still holds this text. */
  removeItemIfUnchanged?(fullKey: string, text: string): Promise<boolean>;
  clear(): Promise<void>;
  getAllKeys(): Promise<string[]>;
  /** Characters held, keys and values. */
  getSize(): Promise<number>;
  supports(type: string): boolean;
}
