import { getEnvVar } from './settings';

/** An address on the service's own web site. The host stands without a scheme unless it needs another one. */
export function serviceWebAddress(path = ''): string {
  const host = getEnvVar('DOMAIN', '');
  return `${/^https?:\/\//.test(host) ? '' : 'https://'}${host}${path}`;
}

const supportCode = ['uzo-qrcode.jpg', getEnvVar('ANDROID_APP_QA_CODE_PATH')] as const;
/** The customer service's WeChat code; empty where the deployment has none. It lies beside the code of the phone app. */
export const SUPPORT_WECHAT_QR_URI: string = URL.canParse(...supportCode) ? new URL(...supportCode).href : '';
