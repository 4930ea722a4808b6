import { pageStore } from '../storage/page-stores';

export const STATE_KEY = 'wechat_web_oauth_state';
export const BIND_WINDOW = 'wechat-account-bind';

/** Checks the state that WeChat returns. Each state is valid once. */
export function verifyWechatOAuthState(state: string | null | undefined): boolean {
  const store = pageStore('sessionStorage');
  if (!store || !state) return false;
  const saved = store.getItem(STATE_KEY);
  store.removeItem(STATE_KEY);
  return saved === state;
}

/** Whether this window was opened to bind WeChat to the account of the page that opened it. */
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
