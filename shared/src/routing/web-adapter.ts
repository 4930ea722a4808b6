import type { NavigateOptions, RouteParams, RouterAdapter } from './router';
import {
  DRIVE_LETTER,
  getNormalizedWebPathFromWindow,
  mergeQuery,
  normalizeWebRoutePath,
  preservedQuery,
  readPageQuery,
  siteFolder,
  countOverlayEntries,
} from './web-path';

/** The number of previous entries. `history.length` also counts later entries and pages of other sites. */
const entriesBefore = (): number => window.navigation?.currentEntry?.index ?? window.history.length - 1;

/** Navigates by the page's address: its fragment on the desktop, its path on the web site. */
export class SimpleWebAdapter implements RouterAdapter {
  navigate(route: string, options: NavigateOptions = {}): void {
    if (typeof window === 'undefined') {
      console.warn('[SimpleWebAdapter] Window对象不可用');
      return;
    }
    const { location, history } = window;
    if (DRIVE_LETTER.test(route)) {
      console.warn('[SimpleWebAdapter] 检测到路由包含盘符，自动清理:', route);
      route = route.replace(DRIVE_LETTER, '');
    }
    const target = mergeQuery(route.startsWith('/') ? route : `/${route}`, preservedQuery(readPageQuery));
    const isRouteInFragment = location.protocol === 'file:' || location.hash !== '';
    const address = (isRouteInFragment ? `${location.href.split('#', 1)[0]}#` : siteFolder()) + target;
    const isOpen = new URL(address, location.href).href === location.href;
    // Without new params, a replaced entry keeps its state: it contains the number of open overlays.
    if (options.replace || isOpen) history.replaceState(options.params ?? history.state, '', address);
    else history.pushState(options.params ?? null, '', address);
    window.dispatchEvent(new PopStateEvent('popstate', { state: history.state }));
  }

  goBack(): void {
    window.history.back();
  }
  /** Open overlays add entries to the history, which are not pages to go back to. */
  canGoBack = (): boolean => typeof window !== 'undefined' && entriesBefore() > countOverlayEntries();
  getCurrentRoute = (): string => getNormalizedWebPathFromWindow();
  getCurrentParams = (): RouteParams =>
    typeof window === 'undefined' ? {} : Object.fromEntries(new URLSearchParams(window.location.search));
  /** Ignores the query, or the sidebar would be hidden on addresses that have one. */
  isCurrentRoute = (route: string): boolean => this.getCurrentRoute() === normalizeWebRoutePath(route);
}

export const createSimpleWebAdapter = (): RouterAdapter => new SimpleWebAdapter();
/** The desktop client navigates like the web site. */
export const createSimpleDesktopAdapter = createSimpleWebAdapter;
