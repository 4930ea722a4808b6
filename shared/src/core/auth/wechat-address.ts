import { randomUuid } from '../random-id';
import { getEnvVar, isSwitchedOn } from '../settings';
import { pageStore } from '../storage/page-stores';
import { serviceWebAddress } from '../web-address';
import { STATE_KEY } from './wechat-authorization';

// Separate from `wechat-authorization.ts`, which every start of the client loads.
const AUTHORIZE_ADDRESS = 'https://open.weixin.qq.com/connect/qrconnect';

/** False in the development environments, which have no WeChat application for web pages. */
export const isWechatLoginEnabled = (): boolean => isSwitchedOn('ENABLE_WECHAT_LOGIN');

export const getWechatLoginRedirectUrl = (): string => serviceWebAddress('/chat');

/**
 * Builds the address of WeChat's login page and stores a new state. An earlier authorisation can no longer be
 * confirmed.
 */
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
