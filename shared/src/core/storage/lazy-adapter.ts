import { onFirstUse } from '@/platform/on-first-use';
import type { StorageAdapter } from './storage-adapter';
import type { StorageOptions } from './storage-item';

/** Imports an adapter at first use, so that the web and the client's own window never load it. */
export class LazyStorageAdapter implements StorageAdapter {
  readonly #adapter: () => Promise<StorageAdapter>;

  constructor(
    load: () => Promise<StorageAdapter>,
    private readonly types: readonly string[],
  ) {
    this.#adapter = onFirstUse(load);
  }

  getItem = async (fullKey: string) => (await this.#adapter()).getItem(fullKey);
  setItem = async (fullKey: string, text: string, options?: StorageOptions) =>
    (await this.#adapter()).setItem(fullKey, text, options);
  removeItem = async (fullKey: string) => (await this.#adapter()).removeItem(fullKey);
  clear = async () => (await this.#adapter()).clear();
  getAllKeys = async () => (await this.#adapter()).getAllKeys();
  getSize = async () => (await this.#adapter()).getSize();
  supports = (type: string) => this.types.includes(type);
}
