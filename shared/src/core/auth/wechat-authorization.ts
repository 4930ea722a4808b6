import { pageStore } from '../storage/page-stores';
import { randomUuid } from '../random-id';
import { getEnvVar, isSwitchedOn } from '../settings';
import { serviceWebAddress } from '../web-address';

const STATE_KEY = 'wechat_web_oauth_state';
export const BIND_WINDOW = 'wechat-account-bind';
const AUTHORIZE_ADDRESS = 'https://open.weixin.qq.com/connect/qrconnect';

/** Not every deployment has an application at WeChat. */
export const isWechatLoginEnabled = (): boolean => isSwitchedOn('ENABLE_WECHAT_LOGIN');

export const getWechatLoginRedirectUrl = (): string => serviceWebAddress('/chat');

/** Keeps a fresh state; an authorisation begun earlier can no longer be confirmed. */
export function buildWechatWebLoginUrl(redirect: string): string {
  const state = randomUuid();
  pageStore('sessionStorage')?.setItem(STATE_KEY, state);
  const appId = getEnvVar('WECHAT_APP_ID_WEB', '');
  return (
    `${getEnvVar('WECHAT_AUTHORIZE_URL', AUTHORIZE_ADDRESS)}?appid=${appId}` +
    `&redirect_uri=${encodeURIComponent(redirect)}&response_type=code&scope=snsapi_login` +
    `&state=${encodeURIComponent(state)}#wechat_redirect`
  );
}

/** A state can be confirmed once. */
export function verifyWechatOAuthState(state: string | null | undefined): boolean {
  const store = pageStore('sessionStorage');
  if (!store || !state) return false;
  const saved = store.getItem(STATE_KEY);
  store.removeItem(STATE_KEY);
  return saved === state;
}

/** Whether WeChat's answer in this window's address is for the page that opened it, which binds WeChat to its account. */
export const isWechatBindWindow = (): boolean => window.name === BIND_WINDOW && window.opener !== null;

export function parseWechatOAuthCallback(query: string) {
  const parameters = new URLSearchParams(query);
  return {
    code: parameters.get('code'),
    state: parameters.get('state'),
    error: parameters.get('error'),
    errorDescription: parameters.get('error_description'),
  };
}

export function resolveWechatOAuthErrorMessage(error?: string | null, description?: string | null): string {
  return error === 'access_denied' ? '用户取消登录' : description || '微信授权失败，请重试';
}
