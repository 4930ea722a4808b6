import { getEnvVar } from './settings';

/** An address on the service's own web site. The host stands without a scheme unless it needs another one. */
export function serviceWebAddress(path = ''): string {
  const host = getEnvVar('DOMAIN', '');
  return `${/^https?:\/\//.test(host) ? '' : 'https://'}${host}${path}`;
}

/** The customer service's WeChat code. It lies beside the code of the phone app on the download host. */
export function supportWechatQrAddress(): string {
  const beside = getEnvVar('ANDROID_APP_QA_CODE_PATH');
  return beside ? new URL('uzo-qrcode.jpg', beside).href : '';
}
