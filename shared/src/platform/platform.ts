/** The platform of the client. The desktop client counts as 'web'. */
type PlatformOS = 'web' | 'ios' | 'android' | 'macos' | 'windows';

interface PlatformDescriptor {
  OS: PlatformOS;
  Version: undefined;
  isTV: boolean;
  isTesting: boolean;
  isWeb: boolean;
  isMobile: boolean;
  isDesktop: boolean;
  select<T>(values: { web?: T; default?: T } & Partial<Record<PlatformOS | 'native', T>>): T | undefined;
}

export const Platform: PlatformDescriptor = {
  OS: 'web',
  Version: undefined,
  isTV: false,
  isTesting: false,
  isWeb: true,
  isMobile: false,
  isDesktop: true,
  select: (values) => ('web' in values ? values.web : values.default),
};

export const isDesktop = (): boolean => ['web', 'macos', 'windows'].includes(Platform.OS);
export const isWebAndDesktop = isDesktop;

/** Whether the page runs in the desktop client, also as an embedded page, which has no host bridge. */
export const isDesktopHost = (): boolean =>
  typeof navigator !== 'undefined' && /\bElectron\//.test(navigator.userAgent);
export const isElectron = isDesktopHost;

export const isPureWeb = (): boolean => Platform.OS === 'web' && !isDesktopHost();
export const isNativeMobile = (): boolean => Platform.OS === 'ios' || Platform.OS === 'android';
export const isReactNative = isNativeMobile;
export const isIOS = (): boolean => Platform.OS === 'ios';

/** Whether the device has only a touch screen; focusing a field there opens the on-screen keyboard. */
export const isTouchOnly = (): boolean => window.matchMedia?.('(hover: none)').matches ?? false;
