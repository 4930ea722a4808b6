import { onFirstUse } from '@/platform/on-first-use';
import type { StorageAdapter } from './storage-adapter';
import type { StorageOptions } from './storage-item';

/** An adapter that is fetched when it is first used: the client's own window and the web never need it. */
export class FetchedStorageAdapter implements StorageAdapter {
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
