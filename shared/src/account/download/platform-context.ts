import { serviceWebAddress } from '@/core/web-address';
import { isDesktopHost, isNativeMobile, Platform } from '@/platform/platform';
import { NAVIGATION_ROUTES } from '@/routing/paths';

/** The device on which the download page is open, read from the user agent. */
export interface PlatformContext {
  /** Also true in the desktop client. */
  isWeb: boolean;
  isMobile: boolean;
  isWechatBrowser: boolean;
  isIos: boolean;
  isAndroid: boolean;
}

const getUserAgent = (): string => (Platform.OS === 'web' ? navigator.userAgent : '');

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

/** The download page's address, as a link for phones. They cannot open the address that it has in the desktop client. */
export function getCurrentPageUrl(): string {
  const path = NAVIGATION_ROUTES.DOWNLOAD;
  if (Platform.OS !== 'web') return path;
  return isDesktopHost() ? serviceWebAddress(path) : window.location.href;
}
