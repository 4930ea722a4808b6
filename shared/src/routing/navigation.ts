import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { isNativeMobile, Platform } from '@/platform/platform';
import { createSimpleMobileAdapter } from './phone-adapter';
import { getGlobalRouter, type NavigateOptions, type RouteParams, type RouterAdapter } from './router';
import { createSimpleDesktopAdapter, createSimpleWebAdapter } from './web-adapter';

interface NavigationHandle {
  navigate(key: string, options?: NavigateOptions): void;
  goBack(): void;
  canGoBack(): boolean;
  getCurrentRoute(): string;
  getCurrentParams(): RouteParams;
  isCurrentRoute(key: string): boolean;
  setAdapter(adapter: RouterAdapter): void;
  isReady: boolean;
  currentRoutePath: string;
}

/** The web site and the desktop client both count as "web"; the other adapters are for native clients. */
function createPlatformAdapter(): RouterAdapter {
  if (Platform.OS === 'web') return createSimpleWebAdapter();
  return isNativeMobile() ? createSimpleMobileAdapter() : createSimpleDesktopAdapter();
}

/** Calls the listener when the route may have changed, by the router or by the browser. */
export function subscribeRoute(listener: () => void): () => void {
  const removeRouterListener = getGlobalRouter()?.addListener(listener);
  window.addEventListener('popstate', listener);
  window.addEventListener('hashchange', listener);
  return () => {
    removeRouterListener?.();
    window.removeEventListener('popstate', listener);
    window.removeEventListener('hashchange', listener);
  };
}

const currentRoute = (): string => getGlobalRouter()?.getCurrentRoute() ?? '';

/** Returns the current route without its query. */
export const useCurrentRoutePath = (): string => useSyncExternalStore(subscribeRoute, currentRoute);

/** Navigation functions for use outside of rendering. */
export const navigation = {
  /** `key` is a route's name or a path. */
  navigate(key: string, options?: NavigateOptions): void {
    const router = getGlobalRouter();
    if (router) router.navigate(key, options);
    else console.warn('Router not initialized');
  },
  goBack(): void {
    const router = getGlobalRouter();
    if (router) router.goBack();
    else console.warn('Router not initialized');
  },
  canGoBack: (): boolean => getGlobalRouter()?.canGoBack() ?? false,
  getCurrentRoute: currentRoute,
  getCurrentParams: (): RouteParams => getGlobalRouter()?.getCurrentParams() ?? {},
  isCurrentRoute: (key: string): boolean => getGlobalRouter()?.isCurrentRoute(key) ?? false,
  setAdapter: (adapter: RouterAdapter): void => getGlobalRouter()?.setAdapter(adapter),
};

/**
 * Returns the navigation functions and the current route; re-renders when the route changes. Sets the platform's adapter if the
 * page's entry has not.
 */
export function useSimpleNavigation(): NavigationHandle {
  const currentRoutePath = useCurrentRoutePath();
  useEffect(() => {
    const router = getGlobalRouter();
    if (router && !router.hasAdapter) router.setAdapter(createPlatformAdapter());
  }, []);
  return useMemo(
    () => ({ ...navigation, isReady: getGlobalRouter()?.hasAdapter ?? false, currentRoutePath }),
    [currentRoutePath],
  );
}
