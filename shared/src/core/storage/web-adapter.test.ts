import { expect, it } from 'vitest';
import { WebStorageAdapter } from './web-adapter';

it('finds a value in the persistent store, the session store and the cookies, and removes it from all', async () => {
  const adapter = new WebStorageAdapter();
  await adapter.setItem('sw.app.k', '中=文;', { type: 'session', cookie: { path: '/' } });
  sessionStorage.removeItem('sw.app.k');
  expect(await adapter.getItem('sw.app.k')).toBe('中=文;');
  await adapter.setItem('sw.app.k', 'session', { type: 'session' });
  expect(await adapter.getItem('sw.app.k')).toBe('session');
  await adapter.setItem('sw.app.k', 'local');
  expect(await adapter.getItem('sw.app.k')).toBe('local');
  expect(await adapter.getAllKeys()).toEqual(['sw.app.k']);
  await adapter.removeItem('sw.app.k');
  expect(await adapter.getItem('sw.app.k')).toBeNull();
});

it('sweeps out expired records and nothing else', async () => {
  const adapter = new WebStorageAdapter();
  const past = Date.now() - 1;
  localStorage.setItem('sw.app.over', JSON.stringify({ value: 1, createdAt: 1, expires: past }));
  localStorage.setItem('sw.app.lasting', JSON.stringify({ value: 1, createdAt: 1 }));
  localStorage.setItem('another-writer', JSON.stringify({ expires: past }));
  localStorage.setItem('sw.app.text', 'plain');
  await adapter.cleanupExpired();
  expect(Object.keys(localStorage).toSorted()).toEqual(['another-writer', 'sw.app.lasting', 'sw.app.text']);
});
