/*
 * Composes the desktop page and, in development, gives it a start address. The caller supplies the
 * auth store, which goes straight to CoreAppProviders. The title bar and toasts are siblings of
 * the routes, inside the update provider but outside DesktopPlatformProvider.
 */
import { useEffect } from 'react';
import type { AuthStore } from '@/core/auth';
import { laterPart } from '@/platform/later-part';
import { DesktopWindowTitleBar } from '@/shell/frame/DesktopWindowTitleBar';
import { DesktopUpdateProvider } from '@/shell/updates/update-store';
import { CoreAppProviders } from './CoreAppProviders';
import { DesktopRoutes } from './DesktopRoutes';
import { DesktopPlatformProvider } from './desktop-platform';
import styles from './app.module.css';

const Toasts = laterPart(async () => (await import('@/platform/toast/DesktopToasts')).DesktopToasts);

/** In development, an address without a route is replaced by that of the chat. */
function useDevelopmentStartRoute(): void {
  useEffect(() => {
    if (!globalThis.__VOSTREL_DEV__) return;
    const check = () => {
      // Drops the "#": an address ending in "#/" gives "/", and one without a hash gives "". Both
      // become "#/chat".
      const route = window.location.hash.slice(1);
      // replaceState adds no history entry and raises no hashchange, so this does not call check
      // again.
      if (route === '' || route === '/') window.history.replaceState(null, '', '#/chat');
    };
    // The listener hears only later changes, so the address present on mounting is checked here.
    check();
    window.addEventListener('hashchange', check);
    return () => window.removeEventListener('hashchange', check);
  }, []);
}

/** The root: page-wide stores, title bar, the current screen, and toasts above them. */
export function App({ auth }: { auth: AuthStore }) {
  useDevelopmentStartRoute();
  return (
    <CoreAppProviders auth={auth}>
      <DesktopUpdateProvider>
        <div className={styles.window}>
          <DesktopWindowTitleBar />
          <div className={styles.routes}>
            <DesktopPlatformProvider>
              <DesktopRoutes />
            </DesktopPlatformProvider>
          </div>
        </div>
        <Toasts />
      </DesktopUpdateProvider>
    </CoreAppProviders>
  );
}
