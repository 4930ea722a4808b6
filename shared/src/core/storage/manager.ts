import { Platform } from '@/platform/platform';
import { STORAGE_NAMESPACES } from '@/platform/storage-keys';
import { StorageKeyManagerImpl } from './keys';
import type { StorageAdapter } from './storage-adapter';
import {
  DEFAULT_STORAGE_CONFIG,
  effectiveOptions,
  type EffectiveOptions,
  type StorageConfig,
} from './storage-config';
import { createStorageError, handleStorageError, isQuotaExceeded, logStorageError } from './storage-error';
import { validateStorageOptions, type StorageOptions } from './storage-item';
import { fromStoredText, toStoredText } from './stored-text';

/**
 * Longer texts are removed instead of parsed, which could exhaust the page's memory. Drafts are always read.
 */
const MAX_READABLE_LENGTH = 1_000_000;

export interface StorageChangeEvent {
  /** The caller's key, or "*" when everything was cleared. */
  key: string;
  oldValue: unknown;
  newValue: unknown;
  type: 'set' | 'remove' | 'clear';
}
interface StorageBatchOperation {
  type: 'get' | 'set' | 'remove' | 'clear';
  key: string;
  value?: unknown;
  options?: StorageOptions;
}
interface StorageStats {
  totalKeys: number;
  totalSize: number;
  availableSize: number;
  platform: string;
}

/**
 * Stores settings and copies of the service's data on the device, asynchronously and on every platform.
 * Adapters do the writing; expired values are removed, and a full store drops the largest copies.
 *
 * Two other mechanisms exist for what this one cannot do: `page-stores.ts` reads and writes short texts
 * synchronously, `persist-drafts.ts` saves unfinished input. The README says when to use which.
 */
export class StorageManagerImpl {
  #config: StorageConfig;
  #listeners = new Set<(event: StorageChangeEvent) => void>();

  constructor(
    private readonly adapter: StorageAdapter,
    private readonly keys = new StorageKeyManagerImpl(),
    config: Partial<StorageConfig> = {},
  ) {
    this.#config = { ...DEFAULT_STORAGE_CONFIG, ...config };
  }

  get<Value = unknown>(key: string, options: StorageOptions = {}): Promise<Value | null> {
    return this.#reportErrors('get', key, async () => {
      const fullKey = this.#fullKey(key, options);
      const text = await this.adapter.getItem(fullKey);
      if (!text) return null;
      if (text.length > MAX_READABLE_LENGTH && options.namespace !== STORAGE_NAMESPACES.DRAFT) {
        console.warn(
          `[StorageManager] Value for key "${fullKey}" too large (${text.length}), removing to prevent OOM`,
        );
        await this.#discard(key, fullKey, text, options);
        return null;
      }
      const found = fromStoredText(text, this.#effective(options));
      if (!found) await this.#discard(key, fullKey, text, options);
      return (found?.value ?? null) as Value | null;
    });
  }

  set(key: string, value: unknown, options: StorageOptions = {}): Promise<void> {
    return this.#reportErrors('set', key, async () => {
      if (!validateStorageOptions(options)) {
        throw createStorageError('Invalid storage options', 'STORAGE_CORRUPTED', key);
      }
      const fullKey = this.#fullKey(key, options);
      const effective = this.#effective(options);
      const text = toStoredText(value, effective);
      if (text.length > this.#config.maxSize) {
        throw createStorageError('Storage item too large', 'STORAGE_QUOTA_EXCEEDED', key);
      }
      const oldValue = await this.getOldValue(key, options);
      await this.writeWithQuotaRecovery(fullKey, text, effective);
      this.notifyChange({ key, oldValue, newValue: value, type: 'set' });
    });
  }

  remove(key: string, options: StorageOptions = {}): Promise<void> {
    return this.#reportErrors('remove', key, async () => {
      const fullKey = this.#fullKey(key, options);
      const oldValue = await this.getOldValue(key, options);
      await this.adapter.removeItem(fullKey);
      this.notifyChange({ key, oldValue, newValue: null, type: 'remove' });
    });
  }

  /** Empties the adapter's stores, including what other code keeps there. */
  clear(): Promise<void> {
    return this.#reportErrors('clear', undefined, async () => {
      await this.adapter.clear();
      this.notifyChange({ key: '*', oldValue: null, newValue: null, type: 'clear' });
    });
  }

  /** Returns keys without namespaces, so a key that exists in two namespaces is listed twice. */
  getAllKeys(): Promise<string[]> {
    return this.#reportErrors('getAllKeys', undefined, async () =>
      (await this.adapter.getAllKeys()).flatMap((fullKey) => this.keys.tryParseKey(fullKey)?.key ?? []),
    );
  }

  getSize(): Promise<number> {
    return this.#reportErrors('getSize', undefined, () => this.adapter.getSize());
  }

  async has(key: string, options: StorageOptions = {}): Promise<boolean> {
    try {
      return (await this.get(key, options)) !== null;
    } catch (error) {
      logStorageError(handleStorageError(error, key), 'StorageManager.has');
      return false;
    }
  }

  /** Runs all operations in parallel. The first failure is reported; the others still finish. */
  batch(operations: readonly StorageBatchOperation[]): Promise<void> {
    return this.#reportErrors('batch', undefined, async () => {
      await Promise.all(operations.map((operation) => this.#run(operation)));
    });
  }

  onChange(listener: (event: StorageChangeEvent) => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  /** Reads like `get`, but never removes anything and never fails. */
  async getOldValue(key: string, options: StorageOptions = {}): Promise<unknown> {
    try {
      const text = await this.adapter.getItem(this.#fullKey(key, options));
      return text ? (fromStoredText(text, this.#effective(options))?.value ?? null) : null;
    } catch {
      return null;
    }
  }

  async writeWithQuotaRecovery(fullKey: string, text: string, options: EffectiveOptions): Promise<void> {
    try {
      await this.adapter.setItem(fullKey, text, options);
    } catch (error) {
      if (!isQuotaExceeded(error)) throw error;
      const { writeToFullStore } = await import('./quota-recovery');
      await writeToFullStore(this.adapter, this.keys, fullKey, text, options);
    }
  }

  async reclaimSpace(fullKey: string, needed: number): Promise<number> {
    const { reclaimSpace } = await import('./quota-recovery');
    return reclaimSpace(this.adapter, this.keys, fullKey, needed);
  }

  notifyChange(event: StorageChangeEvent): void {
    for (const listener of this.#listeners) {
      try {
        listener(event);
      } catch (error) {
        console.error('Storage change listener error:', error);
      }
    }
  }

  getConfig(): StorageConfig {
    return { ...this.#config };
  }

  updateConfig(changes: Partial<StorageConfig>): void {
    this.#config = { ...this.#config, ...changes };
  }

  getKeyManager(): StorageKeyManagerImpl {
    return this.keys;
  }

  getAdapter(): StorageAdapter {
    return this.adapter;
  }

  /** Removes the default namespace's entries that have expired or cannot be read. */
  cleanup(): Promise<void> {
    return this.#reportErrors('cleanup', undefined, async () => {
      await Promise.all(
        (await this.getAllKeys()).map(async (key) => {
          try {
            if ((await this.get(key)) === null) await this.remove(key);
          } catch (error) {
            console.warn(`Failed to cleanup key ${key}:`, error);
          }
        }),
      );
    });
  }

  getStats(): Promise<StorageStats> {
    return this.#reportErrors('getStats', undefined, async () => {
      const totalKeys = (await this.getAllKeys()).length;
      const totalSize = await this.getSize();
      const availableSize = Math.max(0, this.#config.maxSize - totalSize);
      return { totalKeys, totalSize, availableSize, platform: Platform.OS };
    });
  }

  #fullKey(key: string, options: StorageOptions): string {
    return this.keys.generateKey(key, options.namespace ?? this.#config.defaultNamespace);
  }

  #effective(options: StorageOptions): EffectiveOptions {
    return effectiveOptions(this.#config, options);
  }

  /** Removes an unusable entry, unless it was overwritten since it was read. */
  async #discard(key: string, fullKey: string, text: string, options: StorageOptions): Promise<void> {
    const removed = this.adapter.removeItemIfUnchanged
      ? await this.adapter.removeItemIfUnchanged(fullKey, text)
      : (await this.adapter.getItem(fullKey)) === text &&
        (await this.adapter.removeItem(fullKey).then(() => true));
    const oldValue = fromStoredText(text, this.#effective(options))?.value ?? null;
    if (removed) this.notifyChange({ key, oldValue, newValue: null, type: 'remove' });
  }

  async #run({ type, key, value, options }: StorageBatchOperation): Promise<void> {
    if (type === 'get') await this.get(key, options);
    else if (type === 'set') await this.set(key, value, options);
    else if (type === 'remove') await this.remove(key, options);
    else if (type === 'clear') await this.clear();
    else throw createStorageError(`Unknown operation type: ${String(type)}`, 'STORAGE_CORRUPTED');
  }

  /** Converts failures to storage errors and logs them with the operation's name. */
  async #reportErrors<Result>(operation: string, key: string | undefined, work: () => Promise<Result>) {
    try {
      return await work();
    } catch (failure) {
      const error = handleStorageError(failure, key);
      logStorageError(error, `StorageManager.${operation}`);
      throw error;
    }
  }
}
