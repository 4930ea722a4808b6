import { beforeEach, describe, expect, it, vi } from 'vitest';
import { StorageManagerImpl } from '../storage/manager';
import { createStorageError } from '../storage/storage-error';
import type { StorageOptions } from '../storage/storage-item';
import { WebStorageAdapter } from '../storage/web-adapter';
import type { AuthData } from './auth-data';
import { currentSession } from './current-session';
import { writeStoredSession } from './handoff-record';
import { AuthTokenStorageImpl } from './token-store';

/** A store that can be made to fail or to respond slowly. */
class Store extends WebStorageAdapter {
  private broken = new Map<string, number>();
  slow: Promise<unknown> | undefined;

  breaks(what: string, times: number) {
    this.broken.set(what, times);
  }
  override async getItem(key: string) {
    this.check(`read ${key}`);
    return super.getItem(key);
  }
  override async setItem(key: string, text: string, options?: StorageOptions) {
    await this.slow;
    this.check(`write ${key}`);
    await super.setItem(key, text, options);
  }
  private check(what: string) {
    const left = this.broken.get(what) ?? 0;
    this.broken.set(what, left - 1);
    if (left > 0) throw createStorageError('broken', 'STORAGE_UNAVAILABLE');
  }
}

const session = (userId: string, minutes = 60): AuthData => ({
  accessToken: `token-of-${userId}`,
  refreshToken: `refresh-of-${userId}`,
  userId,
  expiresAt: new Date(Date.now() + minutes * 60_000),
});

let store: Store;
let tokens: AuthTokenStorageImpl;
let logged: string;
beforeEach(() => {
  store = new Store();
  tokens = new AuthTokenStorageImpl(new StorageManagerImpl(store));
  logged = '';
  for (const level of ['error', 'warn'] as const) {
    vi.spyOn(console, level).mockImplementation((...parts) => void (logged += JSON.stringify(parts)));
  }
});

describe('saving', () => {
  it.each(['user_id', 'expires_at'])('restores the previous session when writing %s fails', async (entry) => {
    const former = session('a');
    await tokens.setAllAuthData(former);
    store.breaks(`write sw.auth.${entry}`, 1);
    await expect(tokens.setAllAuthData(session('b'))).rejects.toThrow('Failed to set all auth data');
    expect(currentSession().userId).toBe('a');
    expect(await tokens.getAllAuthData()).toEqual(former);
    expect(logged).not.toContain('token-of');
  });

  it('removes the session when restoring it fails too', async () => {
    await tokens.setAllAuthData(session('a'));
    store.breaks('write sw.auth.user_id', 2);
    await expect(tokens.setAllAuthData(session('b'))).rejects.toThrow('Failed to set all auth data');
    expect(localStorage).toHaveLength(0);
  });

  it('rejects an invalid token and changes nothing', async () => {
    await tokens.setAllAuthData(session('a'));
    const damaged = { ...session('b'), accessToken: 'half\nhalf' };
    await expect(tokens.setAllAuthData(damaged)).rejects.toThrow('Failed to set all auth data');
    expect(await tokens.getUserId()).toBe('a');
  });

  it('finishes before a sign-out that was requested meanwhile', async () => {
    store.slow = new Promise((resolve) => setTimeout(resolve, 5));
    const saving = tokens.setAllAuthData(session('a'));
    const clearing = tokens.clearAuthData();
    await Promise.all([saving, clearing]);
    expect(await tokens.getAllAuthData()).toBeUndefined();
    expect(localStorage).toHaveLength(0);
  });

  it('delays reads for two seconds at most', async () => {
    await tokens.setAllAuthData(session('a'));
    vi.useFakeTimers();
    store.slow = new Promise(() => {});
    void tokens.setAllAuthData(session('b'));
    await vi.advanceTimersByTimeAsync(0);
    const answer = vi.fn<(usable: boolean) => void>();
    void tokens.checkAuthStatus().then(answer);
    await vi.advanceTimersByTimeAsync(1999);
    expect(answer).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(answer).toHaveBeenCalledWith(true);
  });
});

it('renews a session by the clock, but never ends it', async () => {
  vi.useFakeTimers({ now: Date.now(), toFake: ['Date'] });
  await tokens.setAllAuthData(session('a', 30));
  expect([await tokens.isTokenExpiringSoon(), await tokens.isTokenExpiringSoon(29)]).toEqual([true, false]);
  vi.setSystemTime(Date.now() + 24 * 60 * 60_000);
  expect([await tokens.checkAuthStatus(), await tokens.getAccessToken()]).toEqual([true, 'token-of-a']);
  expect(await tokens.endLostSession()).toBe(false);
  await tokens.setAllAuthData(session('b', -60));
  expect(await tokens.getAllAuthData()).toMatchObject({ userId: 'b' });
});

it('ignores an invalid stored token and accepts a new session', async () => {
  await tokens.setAllAuthData(session('a'));
  localStorage.setItem('sw.auth.access_token', 'half\nhalf');
  expect([await tokens.checkAuthStatus(), await tokens.getAccessToken()]).toEqual([false, undefined]);
  expect(await tokens.endLostSession()).toBe(true);
  await tokens.setAllAuthData(session('b'));
  expect(await tokens.checkAuthStatus()).toBe(true);
});

const stored = (newValue: string | null) =>
  window.dispatchEvent(new StorageEvent('storage', { key: 'sw.auth.user_id', newValue }));

describe('another window', () => {
  it('that signs in another user: this one neither uses nor ends that session', async () => {
    const onOtherUser = vi.fn<() => void>();
    tokens.bindToUser(undefined, onOtherUser);
    await tokens.setAllAuthData(session('a'));
    const other = new AuthTokenStorageImpl(new StorageManagerImpl(store));
    await other.setAllAuthData(session('b'));
    stored('b');
    expect(onOtherUser).toHaveBeenCalledOnce();
    expect([await tokens.checkAuthStatus(), await tokens.getAccessToken(), await tokens.getUserId()]).toEqual(
      [false, undefined, undefined],
    );
    expect(await tokens.endLostSession()).toBe(false);
    expect(await other.getAccessToken()).toBe('token-of-b');
  });

  it('that signs out notifies this one', async () => {
    const onOtherUser = vi.fn<() => void>();
    tokens.bindToUser(undefined, onOtherUser);
    await tokens.setAllAuthData(session('a'));
    const written = vi.spyOn(store, 'setItem');
    await new AuthTokenStorageImpl(new StorageManagerImpl(store)).clearAuthData();
    for (const [key, text] of written.mock.calls) if (key === 'sw.auth.user_id') stored(text);
    expect(onOtherUser).toHaveBeenCalledOnce();
  });

  it('that stores the same user or loses its session changes nothing here', async () => {
    const onOtherUser = vi.fn<() => void>();
    tokens.bindToUser(undefined, onOtherUser);
    await tokens.setAllAuthData(session('a'));
    stored('a');
    stored(null);
    expect(onOtherUser).not.toHaveBeenCalled();
  });
});

it('does not remove a session that was stored after a failed read', async () => {
  await tokens.setAllAuthData(session('a'));
  store.breaks('read sw.auth.expires_at', 1);
  expect(await tokens.getAllAuthData()).toBeUndefined();
  await tokens.setAllAuthData(session('b'));
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(await tokens.getUserId()).toBe('b');
});

it('ends only the refused session', async () => {
  const lost = vi.fn<() => void>();
  tokens.onSessionLost(lost);
  await tokens.setAllAuthData(session('a'));
  const saving = tokens.setAllAuthData(session('b'));
  expect(await tokens.endLostSession('token-of-a')).toBe(false);
  expect(await tokens.endLostSession()).toBe(false);
  await saving;
  expect(await tokens.getUserId()).toBe('b');
  expect(lost).not.toHaveBeenCalled();
  expect(await tokens.endLostSession('token-of-b')).toBe(true);
  expect(await tokens.getUserId()).toBeUndefined();
  expect(lost).toHaveBeenCalledOnce();
});

const view = (minutes: number) =>
  writeStoredSession({
    token: 'view-token',
    userId: 'viewed',
    expiresAt: new Date(Date.now() + minutes * 60_000).toISOString(),
  });
describe('a view session', () => {
  it("is used while it is active, without changing the user's own session", async () => {
    await tokens.setAllAuthData(session('a'));
    view(5);
    expect(await tokens.getAllAuthData()).toMatchObject({ accessToken: 'view-token', refreshToken: '' });
    expect([await tokens.checkAuthStatus(), await tokens.isTokenExpiringSoon()]).toEqual([true, false]);
    await tokens.setAllAuthData(session('b'));
    const viewing = currentSession();
    await tokens.clearAuthData();
    expect([await tokens.getUserId(), viewing.hasEnded]).toEqual(['a', true]);
  });

  it("counts as expired once the service refuses it, and the user's own session does not replace it", async () => {
    await tokens.setAllAuthData(session('a'));
    view(5);
    expect(await tokens.endLostSession('view-token')).toBe(true);
    expect([await tokens.getAccessToken(), await tokens.checkAuthStatus()]).toEqual([undefined, false]);
  });

  it('returns nothing after its expiry, and shows one notice', async () => {
    await tokens.setAllAuthData(session('a'));
    view(0);
    expect([await tokens.getAccessToken(), await tokens.getAllAuthData()]).toEqual([undefined, undefined]);
    expect([await tokens.checkAuthStatus(), await tokens.isTokenExpired()]).toEqual([false, true]);
    expect(document.querySelectorAll('[role="alert"]')).toHaveLength(1);
  });
});
