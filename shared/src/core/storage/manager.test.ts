import { beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageManagerImpl, type StorageChangeEvent } from './manager';
import { writeItemSync } from './page-stores';
import { createDefaultStorageConfig } from './storage-config';
import { WebStorageAdapter } from './web-adapter';

/** jsdom's stores refuse what goes beyond this, as a browser's do. */
const STORE_SIZE = 5_000_000;
const fillUp = (store: Storage, free: number) => {
  let used = 'filler'.length;
  for (let at = 0; at < store.length; at++) {
    const key = store.key(at) ?? '';
    used += key.length + (store.getItem(key)?.length ?? 0);
  }
  store.setItem('filler', 'x'.repeat(STORE_SIZE - used - free));
};
const ofSize = (key: string, size: number) => localStorage.setItem(key, 'c'.repeat(size - key.length));

let storage: StorageManagerImpl;
let events: StorageChangeEvent[];
beforeEach(() => {
  storage = new StorageManagerImpl(new WebStorageAdapter(), undefined, createDefaultStorageConfig('web'));
  events = [];
  storage.onChange(() => {
    throw new Error('a listener that fails');
  });
  storage.onChange((event) => events.push(event));
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
});

it.each(['hello', '12', '中文', true, 0, null, { a: [1] }, undefined])('reads %j back', async (value) => {
  await storage.set('k', value);
  expect(await storage.get('k')).toEqual(value ?? null);
});

it('keeps a plain text as it is, also one that only looks like a record', async () => {
  await storage.set('k', 'hello');
  expect(localStorage.getItem('sw.app.k')).toBe('hello');
  for (const text of ['{"value":', '{"other":1}', '[1]']) {
    localStorage.setItem('sw.app.k', text);
    expect(await storage.get('k')).toBe(text);
  }
});

it('drops what is too long to read', async () => {
  localStorage.setItem('sw.app.k', 'x'.repeat(1_000_000));
  expect(await storage.get('k')).toHaveLength(1_000_000);
  localStorage.setItem('sw.app.k', 'x'.repeat(1_000_001));
  expect(await storage.has('k')).toBe(false);
  expect(localStorage.getItem('sw.app.k')).toBeNull();
  expect(events.map(({ type, key }) => [type, key])).toEqual([['remove', 'k']]);
});

it('reads a long draft, which nothing could give back', async () => {
  const draft = { namespace: 'draft' };
  await storage.set('k', 'x'.repeat(1_000_001), draft);
  expect(await storage.get('k', draft)).toHaveLength(1_000_001);
});

it('does not delete with an expired value the one written while it was being read', async () => {
  await storage.set('k', 'old', { expires: Date.now() - 1 });
  const reading = storage.get('k');
  localStorage.setItem('sw.app.k', 'new');
  expect(await reading).toBeNull();
  expect(await storage.get('k')).toBe('new');
});

it.each([
  ['a/b', {}, 'Invalid key format: a/b', 'STORAGE_CORRUPTED'],
  ['k', { namespace: 'a b' }, 'Invalid storage options', 'STORAGE_CORRUPTED'],
])('refuses %s with %j', async (key, options, message, code) => {
  await expect(storage.set(key, 'v', options)).rejects.toMatchObject({ message, code, key });
  expect(events).toEqual([]);
});

it('refuses a text beyond the limit and leaves the older one', async () => {
  storage.updateConfig({ maxSize: 5 });
  await storage.set('k', '12345');
  await expect(storage.set('k', '123456')).rejects.toMatchObject({ message: 'Storage item too large' });
  expect(await storage.get('k')).toBe('12345');
});

it('runs the other entries of a batch when one is unknown', async () => {
  const unknown = { type: 'move' as 'get', key: 'a' };
  await expect(storage.batch([unknown, { type: 'set', key: 'b', value: 'v' }])).rejects.toThrow(
    'Unknown operation type: move',
  );
  await vi.waitFor(async () => expect(await storage.get('b')).toBe('v'));
});

describe('in a full store', () => {
  it('gives up the largest entries it needs, never those of the session, unsent texts or what others keep', async () => {
    ofSize('sw.chat.large', 900);
    ofSize('sw.chat.middle', 500);
    ofSize('sw.app.small', 300);
    ofSize('sw.auth.access_token', 2000);
    ofSize('sw.draft.text', 2000);
    fillUp(localStorage, 10);
    await storage.set('k', 'n'.repeat(600));
    expect(await storage.get('k')).toHaveLength(600);
    expect(Object.keys(localStorage).toSorted()).toEqual(
      [
        'filler',
        'sw.app.k',
        'sw.app.small',
        'sw.auth.access_token',
        'sw.chat.middle',
        'sw.draft.text',
      ].toSorted(),
    );
  });

  it('keeps a short note in the place of copies', () => {
    ofSize('sw.chat.copy', 900);
    ofSize('sw.draft.text', 2000);
    fillUp(localStorage, 10);
    writeItemSync('localStorage', 'note', 'n'.repeat(600));
    expect(Object.keys(localStorage).toSorted()).toEqual(['filler', 'note', 'sw.draft.text']);
  });

  it('keeps a part of the session in the session store, where it is found before the older one', async () => {
    const auth = { namespace: 'auth' };
    await storage.set('access_token', 'old', auth);
    fillUp(localStorage, 0);
    await storage.set('access_token', 'new-and-longer', auth);
    expect(await storage.get('access_token', auth)).toBe('new-and-longer');
    expect(sessionStorage.getItem('sw.auth.access_token')).toBe('new-and-longer');
  });

  it('keeps the older part of the session when no store takes the new one', async () => {
    const auth = { namespace: 'auth' };
    await storage.set('access_token', 'old', auth);
    fillUp(localStorage, 0);
    fillUp(sessionStorage, 0);
    await expect(storage.set('access_token', 'new-and-longer', auth)).rejects.toMatchObject({
      code: 'STORAGE_QUOTA_EXCEEDED',
    });
    expect(await storage.get('access_token', auth)).toBe('old');
  });
});
