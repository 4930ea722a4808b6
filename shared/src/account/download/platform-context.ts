import { serviceWebAddress } from '@/core/web-address';
import { isDesktopHost, isNativeMobile, Platform } from '@/platform/platform';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** What the page is read on, as far as the user agent tells. */
export interface PlatformContext {
  isWeb: boolean;
  isMobile: boolean;
  isWechatBrowser: boolean;
  isIos: boolean;
  isAndroid: boolean;
}

export const getUserAgent = (): string => (Platform.OS === 'web' ? navigator.userAgent : '');

export function detectPlatformContext(userAgent = getUserAgent()): PlatformContext {
  const isWeb = Platform.OS === 'web';
  return {
    isWeb,
    isMobile: isWeb ? /android|iphone|ipad|ipod|mobile/i.test(userAgent) : isNativeMobile(),
    isWechatBrowser: /micromessenger/i.test(userAgent),
    isIos: /iphone|ipad|ipod/i.test(userAgent),
    isAndroid: /android/i.test(userAgent),
  };
}

/** Where a phone finds this page. The desktop client's own address leads nowhere else. */
export function getCurrentPageUrl(): string {
  const path = NAVIGATION_ROUTES.DOWNLOAD;
  if (Platform.OS !== 'web') return path;
  return isDesktopHost() ? serviceWebAddress(path) : window.location.href;
}
