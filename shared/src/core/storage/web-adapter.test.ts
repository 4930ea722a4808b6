import { expect, it, vi } from 'vitest';
import { readWindowItemSync, writeWindowItemSync } from './page-stores';
import { WebStorageAdapter } from './web-adapter';

it('reads from localStorage, sessionStorage and cookies, and removes from all of them', async () => {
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

it('removes expired records only', async () => {
  const adapter = new WebStorageAdapter();
  const past = Date.now() - 1;
  localStorage.setItem('sw.app.over', JSON.stringify({ value: 1, createdAt: 1, expires: past }));
  localStorage.setItem('sw.app.lasting', JSON.stringify({ value: 1, createdAt: 1 }));
  localStorage.setItem('other-code', JSON.stringify({ expires: past }));
  localStorage.setItem('sw.app.text', 'plain');
  await adapter.cleanupExpired();
  expect(Object.keys(localStorage).toSorted()).toEqual(['other-code', 'sw.app.lasting', 'sw.app.text']);
});

function refuse(): never {
  throw new DOMException('Access is denied for this document.', 'SecurityError');
}
it('stores values in memory where the browser forbids storage and cookies', async () => {
  const denied = [
    vi.spyOn(window, 'localStorage', 'get').mockImplementation(refuse),
    vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(refuse),
    vi.spyOn(document, 'cookie', 'get').mockImplementation(refuse),
    vi.spyOn(document, 'cookie', 'set').mockImplementation(refuse),
  ];
  const adapter = new WebStorageAdapter();
  await adapter.setItem('sw.auth.user_id', 'ann', { type: 'local', cookie: { path: '/' } });
  expect(await adapter.getItem('sw.auth.user_id')).toBe('ann');
  expect(await adapter.getAllKeys()).toEqual(['sw.auth.user_id']);
  await adapter.removeItem('sw.auth.user_id');
  expect(await adapter.getItem('sw.auth.user_id')).toBeNull();
  for (const spy of denied) spy.mockRestore();
});

it('a window that clears its text leaves that of another window', () => {
  writeWindowItemSync('k', 'here');
  localStorage.setItem('k', 'there');
  writeWindowItemSync('k', null);
  expect([readWindowItemSync('k'), localStorage.getItem('k')]).toEqual([null, 'there']);
  sessionStorage.clear(); // a new window
  expect(readWindowItemSync('k')).toBe('there');
  writeWindowItemSync('k', null);
  expect(localStorage.getItem('k')).toBeNull();
});
