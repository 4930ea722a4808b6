import { decodeBase64, encodeBase64 } from './base64';
import {
  clearAllCookies,
  cookiesAvailable,
  getAllCookieKeys,
  getCookieValue,
  removeCookieValue,
  setCookieValue,
} from './cookies';
import { entriesSize, pageStore, storeEntries, storeKeys } from './page-stores';
import type { StorageAdapter } from './storage-adapter';
import { createStorageError, handleStorageError } from './storage-error';
import type { StorageItem, StorageOptions } from './storage-item';

const QUOTA = 5 * 1024 * 1024;

/** Stores values in `localStorage`, `sessionStorage` or cookies. */
export class WebStorageAdapter implements StorageAdapter {
  readonly #persistent = pageStore('localStorage');
  readonly #session = pageStore('sessionStorage');

  getItem(fullKey: string): Promise<string | null> {
    return this.#mapErrors(fullKey, () => this.#read(fullKey));
  }

  setItem(fullKey: string, value: unknown, options: StorageOptions = {}): Promise<void> {
    return this.#mapErrors(fullKey, () => {
      const text = typeof value === 'string' ? value : JSON.stringify(value);
      const { type = 'local', cookie } = options;
      if (type === 'local') this.#require(this.#persistent, fullKey).setItem(fullKey, text);
      else if (type === 'secure')
        this.#require(this.#persistent, fullKey).setItem(fullKey, encodeBase64(text));
      else if (type === 'session' || type === 'memory') {
        this.#require(this.#session, fullKey).setItem(fullKey, text);
      } else {
        throw createStorageError(`Unsupported storage type: ${String(type)}`, 'STORAGE_CORRUPTED', fullKey);
      }
      if (cookie && cookiesAvailable()) setCookieValue(fullKey, text, cookie);
    });
  }

  removeItem(fullKey: string): Promise<void> {
    return this.#mapErrors(fullKey, () => this.#remove(fullKey));
  }

  removeItemIfUnchanged(fullKey: string, text: string): Promise<boolean> {
    return this.#mapErrors(fullKey, () => {
      if (this.#read(fullKey) !== text) return false;
      this.#remove(fullKey);
      return true;
    });
  }

  clear(): Promise<void> {
    return this.#mapErrors(undefined, () => {
      this.#persistent?.clear();
      this.#session?.clear();
      clearAllCookies();
    });
  }

  getAllKeys(): Promise<string[]> {
    return this.#mapErrors(undefined, () => [
      ...new Set([...storeKeys(this.#persistent), ...storeKeys(this.#session), ...getAllCookieKeys()]),
    ]);
  }

  getSize(): Promise<number> {
    return this.#mapErrors(undefined, () =>
      [this.#persistent, this.#session].reduce(
        (size, store) => size + entriesSize(Object.entries(storeEntries(store))),
        0,
      ),
    );
  }

  supports(type: string): boolean {
    if (type === 'local') return this.#persistent !== null;
    if (type === 'session' || type === 'memory') return this.#session !== null;
    return type === 'secure' && this.#persistent !== null && cookiesAvailable();
  }

  async checkQuota(): Promise<{ used: number; available: number; total: number }> {
    const used = await this.getSize();
    return { used, available: Math.max(0, QUOTA - used), total: QUOTA };
  }

  /** Removes expired records. */
  async cleanupExpired(): Promise<void> {
    for (const key of await this.getAllKeys()) {
      try {
        const text = this.#read(key);
        if (text !== null && hasExpired(text)) this.#remove(key);
      } catch (error) {
        console.warn(`Failed to cleanup key ${key}:`, error);
      }
    }
  }

  getCookieValue = getCookieValue;
  setCookieValue = setCookieValue;
  removeCookieValue = removeCookieValue;
  getAllCookieKeys = getAllCookieKeys;
  clearAllCookies = clearAllCookies;
  encryptValue = encodeBase64;
  decryptValue = decodeBase64;

  #read(fullKey: string): string | null {
    return this.#persistent?.getItem(fullKey) ?? this.#session?.getItem(fullKey) ?? getCookieValue(fullKey);
  }

  #remove(fullKey: string): void {
    this.#persistent?.removeItem(fullKey);
    this.#session?.removeItem(fullKey);
    removeCookieValue(fullKey);
  }

  #require(store: Storage | null, key: string): Storage {
    if (store) return store;
    throw createStorageError('Storage unavailable', 'STORAGE_UNAVAILABLE', key);
  }

  async #mapErrors<Result>(key: string | undefined, work: () => Result): Promise<Result> {
    try {
      return work();
    } catch (error) {
      throw handleStorageError(error, key);
    }
  }
}

function hasExpired(text: string): boolean {
  if (!text.startsWith('{')) return false;
  try {
    const item = JSON.parse(text) as Partial<StorageItem>;
    // Other code stores its own JSON in the same store.
    const isRecord = Object.hasOwn(item, 'value') && typeof item.createdAt === 'number';
    return isRecord && Boolean(item.expires) && Number(item.expires) < Date.now();
  } catch {
    return false;
  }
}
