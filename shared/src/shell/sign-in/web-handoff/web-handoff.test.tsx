import { renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { testService } from '../../../../../service/testing';
import { AuthProvider, buildWechatWebLoginUrl } from '@/core/auth';
import { LoginProvider, useLoginContext } from '../login-store';
import { buildAuthenticatedWebUrl, parseAuthenticatedWebHash } from '@/navigation/authenticated-address';
import { useWechatCallback } from './useWechatCallback';

testService();
beforeEach(() => void vi.spyOn(console, 'info').mockReturnValue());

const session = {
  accessToken: 'a b+c',
  refreshToken: 'r&=',
  userId: 'u',
  expiresAt: new Date('2020-01-02T03:04:05.000Z'),
};

it.each([
  [
    '/credit-modal?isMobile=true',
    'app.example//',
    'https://app.example/login#',
    '/credit-modal?isMobile=true',
  ],
  ['customer', ' HTTPS://app.example/ ', 'HTTPS://app.example/login#', '/customer'],
  ['//evil.example', 'http://x', 'http://x/login#', '/'],
  ['/\\evil.example', 'http://x', 'http://x/login#', '/'],
  ['', '', 'http://service.test/w/test/login#', '/'],
])('passes a session to %j of %j', (path, site, start, redirectPath) => {
  const address = buildAuthenticatedWebUrl(session, path, site);
  expect(address.startsWith(`${start}auth_data=%7B%22accessToken%22%3A%22a+b%2Bc%22`)).toBe(true);
  expect(parseAuthenticatedWebHash(new URL(address).hash)).toEqual({ authData: session, redirectPath });
});

it.each(['', '{', '{}', 'null', JSON.stringify({ ...session, expiresAt: 'soon' })])(
  'rejects %j as a session',
  (text) => expect(parseAuthenticatedWebHash(`#${new URLSearchParams({ auth_data: text })}`)).toBeNull(),
);

const wrapper = ({ children }: { children: ReactNode }) => (
  <AuthProvider>
    <LoginProvider>{children}</LoginProvider>
  </AuthProvider>
);

it.each([
  ['a stranger', 'error=x&error_description=Call+555&state=guess', '微信授权失败，请重试'],
  ['a stranger with a code', 'code=stolen&state=guess', '微信登录失败，授权状态无效，请重试'],
  ['WeChat', 'error=x&error_description=Busy&state=', 'Busy'],
])('shows only trusted texts from %s', async (_who, query, text) => {
  const state = new URL(buildWechatWebLoginUrl('http://x')).searchParams.get('state');
  window.history.replaceState(null, '', `/chat?${query.endsWith('=') ? query + state : query}`);
  const { result } = renderHook(
    () => {
      useWechatCallback(false);
      return useLoginContext();
    },
    { wrapper },
  );
  await waitFor(() => expect(result.current.errorMessage).toBe(text));
  expect(window.location.search).toBe('');
});

it('ignores responses in a window that binds WeChat to an account', () => {
  vi.stubGlobal('opener', window);
  window.name = 'wechat-account-bind';
  const address = `/chat?code=c&state=${new URL(buildWechatWebLoginUrl('http://x')).searchParams.get('state')}`;
  window.history.replaceState(null, '', address);
  renderHook(() => useWechatCallback(true), { wrapper });
  expect(window.location.search).toBe(address.slice('/chat'.length));
  vi.unstubAllGlobals();
  window.name = '';
});
