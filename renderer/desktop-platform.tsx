import { createContext, type ReactNode } from 'react';

/**
 * Simple adapters that the platform context offers to code shared with other platforms. The desktop client itself uses
 * `core/storage`, `routing/navigation` and `showGlobalToast` instead.
 */
export const DesktopPlatformStorageAdapter = {
  async getItem(key: string): Promise<string | null> {
    try {
      return localStorage.getItem(key);
    } catch (error) {
      console.error('Desktop storage getItem error:', error);
      return null;
    }
  },
  async setItem(key: string, value: string, options?: unknown): Promise<void> {
    if (options) console.debug('Desktop storage setItem options ignored:', options);
    await logErrors('setItem', () => localStorage.setItem(key, value));
  },
  removeItem: (key: string): Promise<void> => logErrors('removeItem', () => localStorage.removeItem(key)),
  clear: (): Promise<void> => logErrors('clear', () => localStorage.clear()),
};

async function logErrors(name: string, run: () => void): Promise<void> {
  try {
    run();
  } catch (error) {
    console.error(`Desktop storage ${name} error:`, error);
    throw error;
  }
}

interface NavigationRef {
  navigate(name: string, params?: object): void;
  goBack(): void;
  reset(state: { index: number; routes: { name: string; params?: object | undefined }[] }): void;
}
let navigationRef: NavigationRef | null = null;
const withRef = (run: (ref: NavigationRef) => void): void => {
  if (navigationRef) run(navigationRef);
  else console.warn('Navigation ref not set');
};
export const DesktopNavigationAdapter = {
  setNavigationRef: (ref: NavigationRef | null): void => {
    navigationRef = ref;
  },
  navigate: (name: string, params?: object): void => withRef((ref) => ref.navigate(name, params)),
  goBack: (): void => withRef((ref) => ref.goBack()),
  reset: (name: string, params?: object): void =>
    withRef((ref) => ref.reset({ index: 0, routes: [{ name, params }] })),
};

const ALERT_PREFIX: Record<string, string> = { error: '错误: ', success: '成功: ' };
export const DesktopToastAdapter = {
  show(text: string, type = 'info'): void {
    console.info(`[${type.toUpperCase()}] ${text}`);
    window.alert(`${ALERT_PREFIX[type] ?? ''}${text}`);
  },
  hide(): void {},
};

const platform = { storage: DesktopPlatformStorageAdapter, toast: DesktopToastAdapter };
const PlatformContext = createContext(platform);

export const DesktopPlatformProvider = ({ children }: { children?: ReactNode }) => (
  <PlatformContext.Provider value={platform}>{children}</PlatformContext.Provider>
);
