import { STORAGE_KEYS, STORAGE_NAMESPACES } from '@/platform/storage-keys';

const MAX_KEY_LENGTH = 100;
// oxlint-disable-next-line no-control-regex -- control characters are forbidden in keys
const FORBIDDEN = /[<>:"/\\|?*\u0000-\u001f]/;

interface ParsedKey {
  key: string;
  namespace?: string;
}

/** Builds and parses full keys: prefix, namespace and key, joined by dots ("sw.auth.access_token"). */
export class StorageKeyManagerImpl {
  constructor(
    private readonly keyPrefix = 'sw',
    private readonly namespaceSeparator = '.',
  ) {}

  generateKey(key: string, namespace?: string): string {
    if (!this.validateKey(key)) throw new Error(`Invalid key format: ${key}`);
    return [this.keyPrefix, ...(namespace ? [namespace] : []), key].join(this.namespaceSeparator);
  }

  parseKey(fullKey: string): ParsedKey {
    const start = this.keyPrefix + this.namespaceSeparator;
    if (!fullKey.startsWith(start)) throw new Error(`Invalid key format: ${fullKey}`);
    const [first = '', ...rest] = fullKey.slice(start.length).split(this.namespaceSeparator);
    return rest.length ? { key: rest.join(this.namespaceSeparator), namespace: first } : { key: first };
  }

  /** Parses a key; returns null for keys that other code stores. */
  tryParseKey(fullKey: string): ParsedKey | null {
    return fullKey.startsWith(this.keyPrefix + this.namespaceSeparator) ? this.parseKey(fullKey) : null;
  }

  validateKey(key: string): boolean {
    return key.length > 0 && key.length <= MAX_KEY_LENGTH && !FORBIDDEN.test(key);
  }

  isKeyInNamespace(fullKey: string, namespace: string): boolean {
    return this.tryParseKey(fullKey)?.namespace === namespace;
  }

  generateTempKey(base: string): string {
    return this.generateKey(`${base}_temp_${Date.now()}`, STORAGE_NAMESPACES.TEMP);
  }

  /** The number in the key is the time at which the entry expires. */
  generateCacheKey(base: string, timeToLive: number): string {
    return this.generateKey(`${base}_cache_${Date.now() + timeToLive}`, STORAGE_NAMESPACES.CACHE);
  }

  getPredefinedKeys(): typeof STORAGE_KEYS {
    return STORAGE_KEYS;
  }

  getPredefinedNamespaces(): typeof STORAGE_NAMESPACES {
    return STORAGE_NAMESPACES;
  }

  async getKeysByNamespace(_namespace: string): Promise<string[]> {
    throw new Error('getKeysByNamespace must be implemented by storage adapter');
  }

  async clearNamespace(_namespace: string): Promise<void> {
    throw new Error('clearNamespace must be implemented by storage adapter');
  }
}
