import type { StoreApi } from 'zustand';
import {
  buildWechatWebLoginUrl,
  getWechatLoginRedirectUrl,
  requestWechatCodeFromHost,
  resolveWechatOAuthErrorMessage,
  type WechatCodeFailure,
} from '@/core/auth';
import { isDesktopHost } from '@/platform/platform';
import { mergeQuery, readPageQuery } from '@/routing/web-path';
import type { LoginState } from '../store/login-state';
import { STATE_MISMATCH } from './state-mismatch';

const FAILED = '微信登录时发生错误，请重试';

const REASONS: Partial<Record<WechatCodeFailure['reason'], string>> = {
  cancelled: '用户取消登录',
  window_failed: '微信登录失败，请重试',
  missing_code: '微信登录失败，未获取到授权码',
  invalid_state: STATE_MISMATCH,
};

/**
 * Signs in with WeChat. The desktop client opens WeChat's page in a separate window. A browser navigates to
 * that page, which returns to an address with the code.
 */
export async function proceedWechatWebLogin(login: StoreApi<LoginState>): Promise<void> {
  const { setError, setIsWechatAuthLoading, exchangeWechatCodeAndLogin } = login.getState();
  if (login.getState().isWechatAuthLoading) return;
  setError();
  setIsWechatAuthLoading(true);
  try {
    const redirect = getWechatLoginRedirectUrl();
    if (!isDesktopHost()) {
      // Keeps a friend's invitation code, which is redeemed after the sign-in.
      const code = readPageQuery('sId');
      const back = code ? mergeQuery(redirect, [['sId', code]]) : redirect;
      return window.location.assign(buildWechatWebLoginUrl(back));
    }
    const address = buildWechatWebLoginUrl(redirect);
    const result = await requestWechatCodeFromHost(address, redirect);
    if (result.code === null) {
      const { reason, description } = result;
      console.error('[useWechatLogin]', reason, description);
      setError(REASONS[reason] ?? resolveWechatOAuthErrorMessage(reason, description), 'otherMethods');
    } else await exchangeWechatCodeAndLogin(result.code);
  } catch (error) {
    console.error('[useWechatLogin]', error);
    setError(FAILED, 'otherMethods');
  } finally {
    setIsWechatAuthLoading(false);
  }
}
