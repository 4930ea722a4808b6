import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { HostFileStore, NativeKeyValueStore } from '@/platform/native-services';
import { DesktopStorageAdapter } from './desktop-adapter';
import { MobileStorageAdapter } from './phone-adapter';

describe('phone', () => {
  let texts: Map<string, string>;
  let refuses: boolean;
  const store: NativeKeyValueStore = {
    getItem: async (key) => texts.get(key) ?? null,
    setItem: async (key, text) => {
      if (refuses) throw new Error('refused');
      texts.set(key, text);
    },
    removeItem: async (key) => void texts.delete(key),
    clear: async () => texts.clear(),
    getAllKeys: async () => [...texts.keys()],
  };
  beforeEach(() => {
    texts = new Map();
    refuses = false;
    vi.useFakeTimers();
    for (const level of ['warn', 'error', 'debug'] as const) vi.spyOn(console, level).mockReturnValue();
  });

  it("deletes expired values, also from the phone's store", async () => {
    const adapter = new MobileStorageAdapter(store);
    await adapter.setItem('k', 'v', { expires: Date.now() + 10 });
    expect(await adapter.getItem('k')).toBe('v');
    vi.advanceTimersByTime(11);
    expect(await adapter.getItem('k')).toBeNull();
    expect(texts.has('k')).toBe(false);
  });

  it("serves values that the phone's store rejected from the cache, until they are evicted", async () => {
    const adapter = new MobileStorageAdapter(store);
    refuses = true;
    await adapter.setItem('first', 'v');
    expect(await adapter.getItem('first')).toBe('v');
    refuses = false;
    for (let at = 0; at < 100; at++) await adapter.setItem(`k${at}`, 'v');
    expect(await adapter.getItem('first')).toBeNull();
  });

  it('disables the cache while memory is low, and limits reads of a key to ten a second', async () => {
    const adapter = new MobileStorageAdapter(store);
    for (let at = 0; at < 51; at++) await adapter.setItem(`k${at}`, 'v');
    vi.advanceTimersByTime(30_000);
    const reads = [];
    for (let at = 0; at < 11; at++) reads.push(await adapter.getItem('k0'));
    expect(reads).toEqual([...Array<string>(10).fill('v'), null]);
    vi.advanceTimersByTime(1001);
    expect(await adapter.getItem('k0')).toBe('v');
  });
});

const fileStore = (): HostFileStore => {
  const store: Record<string, unknown> = {};
  return {
    store,
    has: (key) => key in store,
    get: (key) => store[key],
    set: (key, value) => void (store[key] = value),
    delete: (key) => {
      delete store[key];
    },
    clear: () => Object.keys(store).forEach((key) => delete store[key]),
  };
};

describe('desktop with access to its host', () => {
  it('encodes secure values only where there is no encrypted file', async () => {
    const plain = new DesktopStorageAdapter({});
    await plain.setItem('k', 'secret', { type: 'secure' });
    expect(localStorage.getItem('k')).toBe(btoa('secret'));
    const file = fileStore();
    await new DesktopStorageAdapter({ openFileStore: () => file }).setItem('k', 'secret', { type: 'secure' });
    expect(file.store).toEqual({ k: 'secret' });
  });

  it('exports everything to a file and imports it again', async () => {
    let written = '';
    const files = {
      writeText: async (_path: string, text: string) => void (written = text),
      readText: async () => written,
    };
    const file = fileStore();
    const adapter = new DesktopStorageAdapter({ files, openFileStore: () => file });
    await adapter.setItem('a', 'file');
    await adapter.setItem('b', 'session', { type: 'session' });
    await adapter.setItem('c', 'memory', { type: 'memory' });
    await adapter.exportToFile('/backup.json');
    await adapter.clear();
    await adapter.importFromFile('/backup.json');
    expect(await Promise.all(['a', 'b', 'c'].map((key) => adapter.getItem(key)))).toEqual([
      'file',
      'session',
      'memory',
    ]);
    await expect(new DesktopStorageAdapter({}).exportToFile('/x')).rejects.toMatchObject({
      message: 'File system not available',
      code: 'STORAGE_UNAVAILABLE',
    });
  });
});
