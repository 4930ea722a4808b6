/** What the client runs on. On the desktop every platform switch takes its web branch. */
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
export const isWebAndDesktop = (): boolean => Platform.OS === 'web' || isDesktop();

/** The page is isolated from the host's process, so it can only go by its own user agent. */
export const isDesktopHost = (): boolean =>
  typeof navigator !== 'undefined' && /\bElectron\//.test(navigator.userAgent);
export const isElectron = isDesktopHost;

export const isPureWeb = (): boolean => Platform.OS === 'web' && !isDesktopHost();
export const isNativeMobile = (): boolean => Platform.OS === 'ios' || Platform.OS === 'android';
export const isReactNative = isNativeMobile;
export const isIOS = (): boolean => Platform.OS === 'ios';

/** Fingers only: a field that takes the focus by itself puts a keyboard over half of the page. */
export const isTouchOnly = (): boolean => window.matchMedia?.('(hover: none)').matches ?? false;
