import { getEnvVar } from './settings';

/** Returns an address on the service's web site. `DOMAIN` may include a scheme; the default is https. */
export function serviceWebAddress(path = ''): string {
  const host = getEnvVar('DOMAIN', '');
  return `${/^https?:\/\//.test(host) ? '' : 'https://'}${host}${path}`;
}

const supportCode = ['uzo-qrcode.jpg', getEnvVar('ANDROID_APP_QA_CODE_PATH')] as const;
/**
 * The image with customer service's WeChat QR code, stored beside the phone app's code. Empty where the
 * deployment has none.
 */
export const SUPPORT_WECHAT_QR_URI: string = URL.canParse(...supportCode) ? new URL(...supportCode).href : '';
