import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { testService } from '../../../../service/testing';
import { apiCall } from '../http/api-call';
import { setUnauthorizedHandler } from '../http/unauthorized';
import type { AuthData } from '../session/auth-data';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { shouldSuppressUnauthorizedRedirect } from '../session/session-flags';
import { AuthProvider, useAuthContext } from './AuthProvider';
import { convertSessionToAuthData } from './login-session';
import { loginWithOtp, sendOtp } from './sign-in-api';

const service = testService();
const me = '/user-info/u-complete';
const session = (userId: string): AuthData => ({
  accessToken: `token-of-${userId}`,
  refreshToken: 'r',
  userId,
  expiresAt: new Date(Date.now() + 3_600_000),
});

/** Signs in as another window does, with the storage event that this one receives. */
function signInElsewhere(): void {
  service.signIn('complete');
  const newValue = localStorage.getItem('sw.auth.expires_at');
  window.dispatchEvent(new StorageEvent('storage', { key: 'sw.auth.expires_at', newValue }));
}

async function start() {
  const { result } = renderHook(() => useAuthContext(), { wrapper: AuthProvider });
  await waitFor(() => expect(result.current.loading).toBe(false));
  return result;
}

beforeEach(() => {
  setUnauthorizedHandler(async () => {});
  for (const level of ['error', 'info'] as const) vi.spyOn(console, level).mockReturnValue();
});

it('signs in by code, stays signed in at the next start and signs out', async () => {
  const auth = await start();
  expect(auth.current).toMatchObject({ authData: null, isAuthenticated: false });
  const address = { type: 'phone', phone: '+8613800000001' } as const;
  expect(await sendOtp(address)).toMatchObject({ status: 200 });
  expect(await loginWithOtp({ ...address, token: '000000' })).toMatchObject({
    error: '验证码错误或已过期',
  });
  const login = await loginWithOtp({ ...address, token: '123456' });
  const data = convertSessionToAuthData(login.error === undefined ? login.data : null);
  await act(() => auth.current.setAuthData(data!));
  expect(await apiCall(me)).toMatchObject({ status: 200 });
  expect((await start()).current.authData).toEqual(data);
  await act(() => auth.current.clearAuthData());
  expect(auth.current.authData).toBeNull();
  expect(await apiCall(me)).toMatchObject({ status: 401 });
});

it('takes over a sign-in and a renewed session from another window', async () => {
  const auth = await start();
  act(signInElsewhere);
  await waitFor(() => expect(auth.current.isAuthenticated).toBe(true));
  act(signInElsewhere);
  const newest = localStorage.getItem('sw.auth.access_token');
  await waitFor(() => expect(auth.current.authData?.accessToken).toBe(newest));
});

it('signs out here when another user signs in in another window', async () => {
  service.signIn('complete');
  const auth = await start();
  const key = 'sw.auth.user_id';
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key, newValue: 'u-admin' })));
  expect(auth.current).toMatchObject({ isAuthenticated: false, authData: { accessToken: '' } });
});

describe('the latest call wins', () => {
  it('over a load that is still reading', async () => {
    service.signIn('complete');
    const { result } = renderHook(() => useAuthContext(), { wrapper: AuthProvider });
    expect(shouldSuppressUnauthorizedRedirect()).toBe(true);
    await act(() => result.current.setAuthData(session('new')));
    await waitFor(() => expect(result.current.loading).toBe(false));
    expect(result.current.authData?.userId).toBe('new');
  });

  it('when signing out while a session is being saved', async () => {
    const auth = await start();
    const { setAuthData, clearAuthData } = auth.current;
    await act(() => Promise.all([setAuthData(session('a')), clearAuthData()]));
    expect(auth.current.authData).toBeNull();
    expect(await getGlobalAuthTokenStorage().checkAuthStatus()).toBe(false);
  });
});

it('removes an expired view session at sign-in', async () => {
  const ended = { token: 'view', userId: 'u-admin', expiresAt: new Date(Date.now() - 1000).toISOString() };
  sessionStorage.setItem('vostrel.view_session', JSON.stringify(ended));
  const auth = await start();
  await act(() => auth.current.setAuthData(session('own')));
  expect(await getGlobalAuthTokenStorage().getUserId()).toBe('own');
});

it("continues the user's own session after signing out of a view session", async () => {
  service.signIn('complete');
  const view = { token: 'view', userId: 'u-admin', expiresAt: new Date(Date.now() + 60_000).toISOString() };
  sessionStorage.setItem('vostrel.view_session', JSON.stringify(view));
  const auth = await start();
  expect(auth.current.authData?.userId).toBe('u-admin');
  await act(() => auth.current.clearAuthData());
  expect(auth.current).toMatchObject({ isAuthenticated: true, authData: { userId: 'u-complete' } });
});

it('keeps the user id after the session is lost', async () => {
  service.signIn('complete');
  const auth = await start();
  service.faults.add({ path: '/user-info/:id', status: 401 });
  await act(() => apiCall(me));
  expect(auth.current).toMatchObject({
    isAuthenticated: false,
    authData: { userId: 'u-complete', accessToken: '', refreshToken: '' },
  });
  await act(() => auth.current.checkAuthStatus());
  expect(auth.current.authData?.userId).toBe('u-complete');
});

it('keeps the session while the service is unreachable', async () => {
  service.signIn('complete');
  const auth = await start();
  const before = auth.current.authData;
  for (const fault of [{ offline: true }, { notJson: true, status: 502 }, { status: 503 }]) {
    const removeFault = service.faults.add({ path: '/*', ...fault });
    await act(() => Promise.all([apiCall(me), apiCall('/chats'), auth.current.checkAuthStatus()]));
    removeFault();
  }
  expect(auth.current.authData).toEqual(before);
  expect(await apiCall(me)).toMatchObject({ status: 200 });
});

it("re-renders a selector's component only when its part changes", async () => {
  let draws = 0;
  const { result } = renderHook(
    () => {
      draws++;
      return {
        id: useAuthContext((auth) => auth.authData?.userId),
        set: useAuthContext((auth) => auth.setAuthData),
      };
    },
    { wrapper: AuthProvider },
  );
  await act(() => result.current.set(session('a')));
  const drawn = draws;
  await act(() => result.current.set({ ...session('a'), accessToken: 'renewed' }));
  expect([result.current.id, draws]).toEqual(['a', drawn]);
});
