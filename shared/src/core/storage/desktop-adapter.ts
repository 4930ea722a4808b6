import {
  nativeServices,
  type HostFileStore,
  type HostFiles,
  type NativeServices,
} from '@/platform/native-services';
import { decodeBase64, encodeBase64 } from './base64';
import { entriesSize, pageStore, storeEntries, storeKeys } from './page-stores';
import type { StorageAdapter } from './storage-adapter';
import { createStorageError, handleStorageError } from './storage-error';
import type { StorageOptions } from './storage-item';

const FILE_STORE_NAME = 'sable-wren-storage';

/** For values of the type "memory", and for all values if the page has no stores. Lost when the process ends. */
const memoryStorage = new Map<string, string>();

interface ExportDocument {
  fileStore: Record<string, unknown> | null;
  localStorage: Record<string, string> | null;
  sessionStorage: Record<string, string> | null;
  memoryStorage: Record<string, string>;
  exportTime: string;
}

/** Writes to a store of the page, or to memory if the page has none. */
function writeToStore(store: Storage | null, fullKey: string, text: string): void {
  if (store) store.setItem(fullKey, text);
  else memoryStorage.set(fullKey, text);
}

/**
 * Stores values in the host's encrypted file, and falls back to the page's own stores. For desktop clients whose page
 * can access host modules; the Electron client's page cannot, and uses `WebStorageAdapter`.
 */
export class DesktopStorageAdapter implements StorageAdapter {
  readonly #persistent = pageStore('localStorage');
  readonly #session = pageStore('sessionStorage');
  readonly #fileStore: HostFileStore | null;
  readonly #files: HostFiles | null;

  constructor(services: NativeServices = nativeServices()) {
    let fileStore: HostFileStore | null = null;
    try {
      fileStore = services.openFileStore?.(FILE_STORE_NAME) ?? null;
    } catch (error) {
      console.warn('Failed to initialize desktop storage:', error);
    }
    this.#fileStore = fileStore;
    this.#files = services.files ?? null;
  }

  getItem(fullKey: string): Promise<string | null> {
    return this.#mapErrors(fullKey, () => {
      if (this.#fileStore?.has(fullKey)) return this.#fileStore.get(fullKey) as string;
      return (
        this.#persistent?.getItem(fullKey) ??
        this.#session?.getItem(fullKey) ??
        memoryStorage.get(fullKey) ??
        null
      );
    });
  }

  setItem(fullKey: string, value: unknown, { type = 'local' }: StorageOptions = {}): Promise<void> {
    return this.#mapErrors(fullKey, () => {
      const text = typeof value === 'string' ? value : JSON.stringify(value);
      switch (type) {
        case 'local':
        case 'secure':
          if (this.#fileStore) this.#fileStore.set(fullKey, value);
          else writeToStore(this.#persistent, fullKey, type === 'secure' ? encodeBase64(text) : text);
          break;
        case 'session':
          writeToStore(this.#session, fullKey, text);
          break;
        case 'memory':
          memoryStorage.set(fullKey, text);
          break;
        default:
          throw createStorageError(`Unsupported storage type: ${String(type)}`, 'STORAGE_CORRUPTED', fullKey);
      }
    });
  }

  removeItem(fullKey: string): Promise<void> {
    return this.#mapErrors(fullKey, () => {
      this.#fileStore?.delete(fullKey);
      this.#persistent?.removeItem(fullKey);
      this.#session?.removeItem(fullKey);
      memoryStorage.delete(fullKey);
    });
  }

  clear(): Promise<void> {
    return this.#mapErrors(undefined, () => {
      this.#fileStore?.clear();
      this.#persistent?.clear();
      this.#session?.clear();
      memoryStorage.clear();
    });
  }

  getAllKeys(): Promise<string[]> {
    return this.#mapErrors(undefined, () => [
      ...new Set([
        ...Object.keys(this.#fileStore?.store ?? {}),
        ...storeKeys(this.#persistent),
        ...storeKeys(this.#session),
        ...memoryStorage.keys(),
      ]),
    ]);
  }

  getSize(): Promise<number> {
    return this.#mapErrors(
      undefined,
      () =>
        (this.#fileStore ? JSON.stringify(this.#fileStore.store).length : 0) +
        entriesSize(this.getLocalStorageData()) +
        entriesSize(this.getSessionStorageData()) +
        entriesSize([...memoryStorage].filter(([, text]) => text)),
    );
  }

  supports(type: string): boolean {
    if (type === 'local' || type === 'secure') return Boolean(this.#fileStore ?? this.#persistent);
    return type === 'memory' || (type === 'session' && this.#session !== null);
  }

  exportToFile(path: string): Promise<void> {
    return this.#mapErrors(undefined, async () => {
      const all: ExportDocument = {
        fileStore: this.#fileStore?.store ?? null,
        localStorage: this.#persistent && storeEntries(this.#persistent),
        sessionStorage: this.#session && storeEntries(this.#session),
        memoryStorage: Object.fromEntries(memoryStorage),
        exportTime: new Date().toISOString(),
      };
      await this.#requireFiles().writeText(path, JSON.stringify(all, null, 2));
    });
  }

  importFromFile(path: string): Promise<void> {
    return this.#mapErrors(undefined, async () => {
      const all = JSON.parse(await this.#requireFiles().readText(path)) as Partial<ExportDocument>;
      for (const [key, value] of Object.entries(all.fileStore ?? {})) this.#fileStore?.set(key, value);
      for (const [key, text] of Object.entries(all.localStorage ?? {})) this.#persistent?.setItem(key, text);
      for (const [key, text] of Object.entries(all.sessionStorage ?? {})) this.#session?.setItem(key, text);
      for (const [key, text] of Object.entries(all.memoryStorage ?? {})) memoryStorage.set(key, text);
    });
  }

  encryptValue = encodeBase64;
  decryptValue = decodeBase64;

  getLocalStorageData(): Map<string, string> {
    return new Map(Object.entries(storeEntries(this.#persistent)));
  }

  getSessionStorageData(): Map<string, string> {
    return new Map(Object.entries(storeEntries(this.#session)));
  }

  getStorageStats() {
    return {
      hasFileStore: this.#fileStore !== null,
      hasLocalStorage: this.#persistent !== null,
      hasSessionStorage: this.#session !== null,
      memoryEntries: memoryStorage.size,
      hasFileSystem: this.#files !== null,
    };
  }

  #requireFiles(): HostFiles {
    if (this.#files) return this.#files;
    throw createStorageError('File system not available', 'STORAGE_UNAVAILABLE');
  }

  async #mapErrors<Result>(key: string | undefined, work: () => Result | Promise<Result>): Promise<Result> {
    try {
      return await work();
    } catch (error) {
      throw handleStorageError(error, key);
    }
  }
}
