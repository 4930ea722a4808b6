import { beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageManagerImpl, type StorageChangeEvent } from './manager';
import { readItemSync, writeItemSync } from './page-stores';
import { createDefaultStorageConfig } from './storage-config';
import { WebStorageAdapter } from './web-adapter';

/** The limit of jsdom's stores; browsers have a similar one. */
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

it('stores plain texts unchanged, also those that only look like a record', async () => {
  await storage.set('k', 'hello');
  expect(localStorage.getItem('sw.app.k')).toBe('hello');
  for (const text of ['{"value":', '{"other":1}', '[1]']) {
    localStorage.setItem('sw.app.k', text);
    expect(await storage.get('k')).toBe(text);
  }
});

it('removes a value that is too long to parse', async () => {
  localStorage.setItem('sw.app.k', 'x'.repeat(1_000_000));
  expect(await storage.get('k')).toHaveLength(1_000_000);
  localStorage.setItem('sw.app.k', 'x'.repeat(1_000_001));
  expect(await storage.has('k')).toBe(false);
  expect(localStorage.getItem('sw.app.k')).toBeNull();
  expect(events.map(({ type, key }) => [type, key])).toEqual([['remove', 'k']]);
});

it('reads drafts of any length', async () => {
  const draft = { namespace: 'draft' };
  await storage.set('k', 'x'.repeat(1_000_001), draft);
  expect(await storage.get('k', draft)).toHaveLength(1_000_001);
});

it('does not delete a value that was written while an expired one was being read', async () => {
  await storage.set('k', 'old', { expires: Date.now() - 1 });
  const reading = storage.get('k');
  localStorage.setItem('sw.app.k', 'new');
  expect(await reading).toBeNull();
  expect(await storage.get('k')).toBe('new');
});

it.each([
  ['a/b', {}, 'Invalid key format: a/b', 'STORAGE_CORRUPTED'],
  ['k', { namespace: 'a b' }, 'Invalid storage options', 'STORAGE_CORRUPTED'],
])('rejects %s with %j', async (key, options, message, code) => {
  await expect(storage.set(key, 'v', options)).rejects.toMatchObject({ message, code, key });
  expect(events).toEqual([]);
});

it('rejects a text above the size limit and keeps the previous one', async () => {
  storage.updateConfig({ maxSize: 5 });
  await storage.set('k', '12345');
  await expect(storage.set('k', '123456')).rejects.toMatchObject({ message: 'Storage item too large' });
  expect(await storage.get('k')).toBe('12345');
});

it('runs the valid operations of a batch with an invalid one', async () => {
  const unknown = { type: 'move' as 'get', key: 'a' };
  await expect(storage.batch([unknown, { type: 'set', key: 'b', value: 'v' }])).rejects.toThrow(
    'Unknown operation type: move',
  );
  await vi.waitFor(async () => expect(await storage.get('b')).toBe('v'));
});

describe('in a full store', () => {
  it('removes the largest entries, but never the session, drafts, records of paid work or entries of other code', async () => {
    ofSize('sw.chat.large', 900);
    ofSize('sw.chat.middle', 500);
    ofSize('sw.app.small', 300);
    ofSize('sw.auth.access_token', 2000);
    ofSize('sw.draft.text', 2000);
    ofSize('sw.requests.unanswered', 2000);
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
        'sw.requests.unanswered',
      ].toSorted(),
    );
  });

  it('removes copies of chats to store a short text synchronously', () => {
    ofSize('sw.chat.copy', 900);
    ofSize('sw.draft.text', 2000);
    fillUp(localStorage, 10);
    writeItemSync('localStorage', 'note', 'n'.repeat(600));
    expect(Object.keys(localStorage).toSorted()).toEqual(['filler', 'note', 'sw.draft.text']);
  });

  it('keeps a short text that finds no room until the page closes', () => {
    writeItemSync('localStorage', 'note', 'old');
    fillUp(localStorage, 0);
    writeItemSync('localStorage', 'note', 'new and longer');
    expect(readItemSync('localStorage', 'note')).toBe('new and longer');
    writeItemSync('localStorage', 'note', null);
    expect(readItemSync('localStorage', 'note')).toBeNull();
  });

  it('moves session entries to sessionStorage, where they replace the older ones', async () => {
    const auth = { namespace: 'auth' };
    await storage.set('access_token', 'old', auth);
    fillUp(localStorage, 0);
    await storage.set('access_token', 'new-and-longer', auth);
    expect(await storage.get('access_token', auth)).toBe('new-and-longer');
    expect(sessionStorage.getItem('sw.auth.access_token')).toBe('new-and-longer');
  });

  it('keeps the previous session entry when no store accepts the new one', async () => {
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
