import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { HostBridge, OAuthWindowResult } from '@/platform/host-contract';
import { issueWechatCode } from '../../../../service/account/sign-in';
import { testService } from '../../../../service/testing';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { buildWechatWebLoginUrl } from './wechat-address';
import { verifyWechatOAuthState } from './wechat-authorization';
import { runWechatWebAccountBind } from './wechat-bind';

const service = testService({ as: 'newcomer' });
const showToast = vi.fn<(text: string, kind: string) => void>();

/** Simulates the result of the host's sign-in window. */
function host(answer: (state: string) => OAuthWindowResult) {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Chrome/1 Electron/1');
  const invoke = async (_channel: string, address: string) =>
    answer(new URL(address).searchParams.get('state') ?? '');
  window.hostBridge = { invoke } as unknown as HostBridge;
}
const bind = async () =>
  runWechatWebAccountBind(await getGlobalAuthTokenStorage().getAllAuthData(), { showToast });
const back = (code: string | null, state: string | null, error: string | null = null) => ({
  success: true,
  data: { code, state, error, errorDescription: null },
});

beforeEach(() => {
  showToast.mockReset();
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => {
  delete window.hostBridge;
  vi.restoreAllMocks();
});

it.each([{ slow: 0 }, { cutAfter: 0 }])(
  'binds with the code that returns with the right state (response: %j)',
  async (fault) => {
    const code = issueWechatCode(service.world, 'wx-new');
    service.faults.add({ path: '/auth/bind-wechat-web', ...fault });
    host((state) => back(code, state));
    expect(await bind()).toBe(true);
    expect(showToast).toHaveBeenCalledWith('绑定成功', 'success');
  },
);

it.each([
  ['closed', () => ({ success: false, error: 'user_cancelled' }), '用户取消绑定', 'info'],
  ['refused', () => back(null, null, 'access_denied'), '用户取消绑定', 'info'],
  ['broken', () => ({ success: false }), '微信授权失败，请重试', 'error'],
  ['answered by another', () => back('code', 'forged'), '微信授权状态无效，请重试', 'error'],
  ['with a used code', (state: string) => back('used', state), '微信授权已失效，请重试', 'error'],
])('shows the reason for a window that was %s', async (_, answer, text, kind) => {
  host(answer);
  expect(await bind()).toBe(false);
  expect(showToast).toHaveBeenCalledWith(text, kind);
});

it('reports a WeChat account that is bound to another user', async () => {
  const code = issueWechatCode(service.world, 'wx-complete');
  host((state) => back(code, state));
  expect(await bind()).toBe(false);
  expect(showToast).toHaveBeenCalledWith('该微信已绑定其他账号', 'error');
});

it('reports a blocked pop-up and a closed one', async () => {
  const opening = vi.spyOn(window, 'open').mockReturnValue(null);
  expect(await bind()).toBe(false);
  expect(showToast).toHaveBeenCalledWith('无法打开微信授权窗口，请检查浏览器弹窗设置', 'error');
  opening.mockReturnValue({ closed: true } as Window);
  expect(await bind()).toBe(false);
  expect(showToast).toHaveBeenLastCalledWith('用户取消绑定', 'info');
});

it('accepts each state once', () => {
  const state = new URL(buildWechatWebLoginUrl('https://a.cn/chat')).searchParams.get('state');
  expect([verifyWechatOAuthState(state), verifyWechatOAuthState(state)]).toEqual([true, false]);
});
