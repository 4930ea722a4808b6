import { getEnvVar } from '@/core/settings';
import { serviceWebAddress } from '@/core/web-address';

export interface SiteLink {
  label: string;
  /** The path on the product's web site; if missing, the link is the current page. */
  path?: string;
}

const PRICES: SiteLink = { label: '定价', path: '/pricing' };
const DOCS: SiteLink = { label: '文档', path: '/blog/' };
const HELP: SiteLink = { label: '使用帮助', path: '/blog/vostrin-ai-bangzhu/' };

export const DOWNLOAD_HEADER_NAV_ITEMS: readonly SiteLink[] = [
  PRICES,
  { label: '案例', path: '/' },
  DOCS,
  HELP,
  { label: '下载' },
];
export const MOBILE_HEADER_NAV_ITEMS: readonly SiteLink[] = [PRICES, DOCS, HELP];

/** The links of the footer: about the company, and legal texts. */
export const CONTACT_LINKS: readonly SiteLink[] = [
  { label: '公司介绍', path: '/blog/about/' },
  { label: '投诉指引', path: '/complaint-guidelines' },
];
export const LEGAL_LINKS: readonly SiteLink[] = [
  { label: '用户协议', path: '/terms' },
  { label: '隐私政策', path: '/privacy' },
  { label: '算法备案公示说明', path: '/algo' },
];

export const webAppAddress = (): string => serviceWebAddress('/');

export const installers = () => ({
  windows: getEnvVar('DESKTOP_WINDOWS_DOWNLOAD_URL', ''),
  macApple: getEnvVar('DESKTOP_MAC_APPLE_DOWNLOAD_URL', ''),
  macIntel: getEnvVar('DESKTOP_MAC_INTEL_DOWNLOAD_URL', ''),
  android: getEnvVar('ANDROID_APP_DOWNLOAD_URL', ''),
});

/** The phone app's page in the App Store; empty if the deployment has none. */
export function appStoreAddress(): string {
  const id = getEnvVar('IOS_APP_STORE_ID', '');
  return id && `itms-apps://apps.apple.com/app/id${id}`;
}
