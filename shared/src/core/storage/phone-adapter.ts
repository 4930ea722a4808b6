import { nativeServices, type NativeKeyValueStore } from '@/platform/native-services';
import { entriesSize } from './page-stores';
import type { StorageAdapter } from './storage-adapter';
import { createStorageError, handleStorageError } from './storage-error';
import type { StorageOptions } from './storage-item';

const MAX_CALLS_PER_SECOND = 10;
const MONITOR_INTERVAL = 30_000;
/** Above the first size, reads are no longer cached ("low memory"), until the cache is below the second one. */
const LOW_MEMORY_START_SIZE = 50;
const LOW_MEMORY_END_SIZE = 10;

interface CachedText {
  text: string;
  expires?: number;
}
const isExpired = ({ expires }: CachedText): boolean => expires !== undefined && Date.now() > expires;

/** The fallback for values that the phone's store rejects. Lost when the process ends. */
const memoryStorage = new Map<string, string>();

/**
 * Stores values in the phone's key-value store. A small cache answers reads, also those above the rate limit
 * of a key.
 */
export class MobileStorageAdapter implements StorageAdapter {
  readonly cacheMaxSize = 100;
  readonly #cache = new Map<string, CachedText>();
  readonly #reads = new Map<string, { count: number; since: number }>();
  #lowMemory = false;

  constructor(private readonly injected?: NativeKeyValueStore) {
    void this.#selfTest();
    try {
      setInterval(() => this.#watchMemory(), MONITOR_INTERVAL);
    } catch (error) {
      console.error('MobileStorageAdapter: Memory monitoring setup failed:', error);
    }
  }

  getItem(fullKey: string): Promise<string | null> {
    return this.#mapErrors(fullKey, async () => {
      const cached = this.#cache.get(fullKey);
      if (this.#isRateLimited(fullKey)) return cached && !isExpired(cached) ? cached.text : null;
      if (this.#lowMemory) return (await this.#readStore(fullKey)).text;
      if (cached && isExpired(cached)) {
        await this.removeItem(fullKey);
        return null;
      }
      if (cached) return cached.text;
      const { text, failed } = await this.#readStore(fullKey);
      const found = failed ? (memoryStorage.get(fullKey) ?? null) : text;
      // A write in the meantime has already cached a newer value.
      if (found && this.#cache.size < this.cacheMaxSize && !this.#cache.has(fullKey)) {
        this.#cache.set(fullKey, { text: found });
      }
      return found || null;
    });
  }

  setItem(fullKey: string, text: string, options: StorageOptions = {}): Promise<void> {
    return this.#mapErrors(fullKey, async () => {
      const expires = options.expires === undefined ? undefined : Number(options.expires);
      this.#cache.set(fullKey, { text, ...(expires === undefined ? {} : { expires }) });
      try {
        await this.#store().setItem(fullKey, text);
        memoryStorage.delete(fullKey);
      } catch {
        memoryStorage.set(fullKey, text);
        console.debug('MobileStorageAdapter: Stored in memory storage as fallback');
      }
      this.cleanupExpiredCache();
      this.limitCacheSize();
    });
  }

  removeItem(fullKey: string): Promise<void> {
    return this.#mapErrors(fullKey, async () => {
      this.#forget(fullKey);
      await this.#tryStore('remove', () => this.#store().removeItem(fullKey));
    });
  }

  clear(): Promise<void> {
    return this.#mapErrors('clear', async () => {
      this.clearMemoryCache();
      await this.#tryStore('clear', () => this.#store().clear());
    });
  }

  getAllKeys(): Promise<string[]> {
    return this.#mapErrors('getAllKeys', async () => {
      const stored = await this.#tryStore('getAllKeys', () => this.#store().getAllKeys());
      return [...new Set([...this.#cache.keys(), ...memoryStorage.keys(), ...(stored ?? [])])];
    });
  }

  getKeys(): Promise<string[]> {
    return this.getAllKeys();
  }

  /** The size of the cache and the fallback; the phone's store is not counted. */
  async getSize(): Promise<number> {
    const cached = [...this.#cache].map(([key, { text }]) => [key, text] as const);
    return entriesSize(cached) + entriesSize(memoryStorage);
  }

  supports(type: string): boolean {
    return type === 'memory' || type === 'local';
  }

  async hasItem(fullKey: string): Promise<boolean> {
    const cached = this.#cache.get(fullKey);
    if (!cached) return memoryStorage.has(fullKey);
    if (isExpired(cached)) this.#cache.delete(fullKey);
    return !isExpired(cached);
  }

  async getMultiple(fullKeys: readonly string[]): Promise<Record<string, string | null>> {
    const found: Record<string, string | null> = {};
    for (const key of fullKeys) found[key] = await this.getItem(key);
    return found;
  }

  async setMultiple(texts: Record<string, string>, options?: StorageOptions): Promise<void> {
    for (const [key, text] of Object.entries(texts)) await this.setItem(key, text, options);
  }

  async removeMultiple(fullKeys: readonly string[]): Promise<void> {
    for (const key of fullKeys) await this.removeItem(key);
  }

  clearMemoryCache(): void {
    this.#cache.clear();
    memoryStorage.clear();
  }

  cleanupExpiredCache(): void {
    for (const [key, cached] of this.#cache) if (isExpired(cached)) this.#forget(key);
  }

  limitCacheSize(): void {
    for (const key of this.#cache.keys()) {
      if (this.#cache.size <= this.cacheMaxSize) return;
      this.#forget(key);
    }
  }

  async getStats() {
    const items = this.#cache.size;
    return {
      totalItems: items,
      totalSize: await this.getSize(),
      cacheSize: items,
      memorySize: memoryStorage.size,
    };
  }

  #store(): NativeKeyValueStore {
    const store = this.injected ?? nativeServices().store;
    if (!store) throw createStorageError('Storage unavailable', 'STORAGE_UNAVAILABLE');
    return store;
  }

  #forget(fullKey: string): void {
    this.#cache.delete(fullKey);
    memoryStorage.delete(fullKey);
  }

  #isRateLimited(fullKey: string): boolean {
    const now = Date.now();
    const known = this.#reads.get(fullKey);
    const window = known && now - known.since <= 1000 ? known : { count: 0, since: now };
    window.count++;
    this.#reads.set(fullKey, window);
    return window.count > MAX_CALLS_PER_SECOND;
  }

  async #readStore(fullKey: string): Promise<{ text: string | null; failed: boolean }> {
    try {
      return { text: await this.#store().getItem(fullKey), failed: false };
    } catch (error) {
      console.error(`MobileStorageAdapter: Reading ${fullKey} failed:`, error);
      return { text: null, failed: true };
    }
  }

  /** Logs a failure of the phone's store and continues with the values in memory. */
  async #tryStore<Result>(operation: string, work: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await work();
    } catch (error) {
      console.warn(`MobileStorageAdapter: ${operation} failed:`, error);
      return undefined;
    }
  }

  async #selfTest(): Promise<void> {
    try {
      const store = this.#store();
      await store.setItem('__test__', 'test');
      await store.getItem('__test__');
      await store.removeItem('__test__');
    } catch (error) {
      console.error('MobileStorageAdapter: Self-test failed:', error);
    }
  }

  #watchMemory(): void {
    if (this.#cache.size > LOW_MEMORY_START_SIZE) {
      console.warn(
        `MobileStorageAdapter: High cache usage detected (${this.#cache.size}), enabling low memory mode`,
      );
      this.#lowMemory = true;
      this.clearMemoryCache();
    } else if (this.#lowMemory && this.#cache.size < LOW_MEMORY_END_SIZE) {
      this.#lowMemory = false;
    }
  }

  async #mapErrors<Result>(key: string, work: () => Promise<Result>): Promise<Result> {
    try {
      return await work();
    } catch (error) {
      console.error('MobileStorageAdapter: Unexpected error:', error);
      throw handleStorageError(error, key);
    }
  }
}
