import { nativeServices, type NativeKeyValueStore } from '@/platform/native-services';
import { entriesSize } from './page-stores';
import type { StorageAdapter } from './storage-adapter';
import { createStorageError, handleStorageError } from './storage-error';
import type { StorageOptions } from './storage-item';

const MAX_CALLS_PER_SECOND = 10;
const MONITOR_INTERVAL = 30_000;
const HIGH_CACHE = 50;
const CALM_CACHE = 10;

interface CachedText {
  text: string;
  expires?: number;
}
const isOver = ({ expires }: CachedText): boolean => expires !== undefined && Date.now() > expires;

/** Values that the phone's store refused, for as long as the process lives. */
const memoryStorage = new Map<string, string>();

/** The phone's key-value store behind a small cache that also answers when one key is read too often. */
export class MobileStorageAdapter implements StorageAdapter {
  readonly cacheMaxSize = 100;
  readonly #cache = new Map<string, CachedText>();
  readonly #reads = new Map<string, { count: number; since: number }>();
  #lowMemory = false;

  constructor(private readonly injected?: NativeKeyValueStore) {
    void this.#selfTest();
    try {
      setInterval(() => this.#watchMemory(), MONITOR_INTERVAL);
    } catch (failure) {
      console.error('MobileStorageAdapter: Memory monitoring setup failed:', failure);
    }
  }

  getItem(fullKey: string): Promise<string | null> {
    return this.#mapped(fullKey, async () => {
      const cached = this.#cache.get(fullKey);
      if (this.#readTooOften(fullKey)) return cached && !isOver(cached) ? cached.text : null;
      if (this.#lowMemory) return (await this.#readStore(fullKey)).text;
      if (cached && isOver(cached)) {
        await this.removeItem(fullKey);
        return null;
      }
      if (cached) return cached.text;
      const { text, failed } = await this.#readStore(fullKey);
      const found = failed ? (memoryStorage.get(fullKey) ?? null) : text;
      // A write that came in between has already cached something newer.
      if (found && this.#cache.size < this.cacheMaxSize && !this.#cache.has(fullKey)) {
        this.#cache.set(fullKey, { text: found });
      }
      return found || null;
    });
  }

  setItem(fullKey: string, text: string, options: StorageOptions = {}): Promise<void> {
    return this.#mapped(fullKey, async () => {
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
    return this.#mapped(fullKey, async () => {
      this.#forget(fullKey);
      await this.#trying('remove', () => this.#store().removeItem(fullKey));
    });
  }

  clear(): Promise<void> {
    return this.#mapped('clear', async () => {
      this.clearMemoryCache();
      await this.#trying('clear', () => this.#store().clear());
    });
  }

  getAllKeys(): Promise<string[]> {
    return this.#mapped('getAllKeys', async () => {
      const stored = await this.#trying('getAllKeys', () => this.#store().getAllKeys());
      return [...new Set([...this.#cache.keys(), ...memoryStorage.keys(), ...(stored ?? [])])];
    });
  }

  getKeys(): Promise<string[]> {
    return this.getAllKeys();
  }

  /** What is held in memory; the phone's store is not counted. */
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
    if (isOver(cached)) this.#cache.delete(fullKey);
    return !isOver(cached);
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
    for (const [key, cached] of this.#cache) if (isOver(cached)) this.#forget(key);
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

  #readTooOften(fullKey: string): boolean {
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
    } catch (failure) {
      console.error(`MobileStorageAdapter: Reading ${fullKey} failed:`, failure);
      return { text: null, failed: true };
    }
  }

  /** The phone's store may fail; what stands in memory goes on. */
  async #trying<Result>(operation: string, work: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await work();
    } catch (failure) {
      console.warn(`MobileStorageAdapter: ${operation} failed:`, failure);
      return undefined;
    }
  }

  async #selfTest(): Promise<void> {
    try {
      const store = this.#store();
      await store.setItem('__test__', 'test');
      await store.getItem('__test__');
      await store.removeItem('__test__');
    } catch (failure) {
      console.error('MobileStorageAdapter: Self-test failed:', failure);
    }
  }

  #watchMemory(): void {
    if (this.#cache.size > HIGH_CACHE) {
      console.warn(
        `MobileStorageAdapter: High cache usage detected (${this.#cache.size}), enabling low memory mode`,
      );
      this.#lowMemory = true;
      this.clearMemoryCache();
    } else if (this.#lowMemory && this.#cache.size < CALM_CACHE) {
      this.#lowMemory = false;
    }
  }

  async #mapped<Result>(key: string, work: () => Promise<Result>): Promise<Result> {
    try {
      return await work();
    } catch (failure) {
      console.error('MobileStorageAdapter: Unexpected error:', failure);
      throw handleStorageError(failure, key);
    }
  }
}
