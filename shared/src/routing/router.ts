import type { ComponentType } from 'react';
import { getNormalizedWebPathFromWindow, routePathMatches, withoutQuery } from './web-path';

export type RouteParams = Record<string, string>;
export interface NavigateOptions {
  /** Stored with the entry of the browser's history, but not read: screens read the address's query. */
  params?: RouteParams;
  /** Replaces the current entry of the history. */
  replace?: boolean;
  /** Clears the history. A browser's cannot be cleared, so web pages ignore it. */
  reset?: boolean;
}
/** The client's main areas, as listed in the sidebar. */
export type SectionId =
  | 'chat'
  | 'customer'
  | 'bgcheck'
  | 'agent'
  | 'outreach'
  | 'email'
  | 'knowledgeBase'
  | 'file'
  | 'team';
export type PhoneTab = 'chat' | 'profile' | 'file' | 'email' | 'customer' | 'team' | 'agent';

/** The stores, frame and area of a screen. */
export interface RouteSurroundings {
  /** The stores that the screen needs: all, also for guests, only the one for signing in, or none. */
  stores: 'business' | 'sign-in' | 'none';
  /** Whether the screen is beside the sidebar or fills the window. */
  frame: 'sidebar' | 'window';
  /** The area highlighted in the sidebar. Empty: none. Undefined: the previous one stays highlighted. */
  section?: SectionId | '';
  /** The tab highlighted on phone-sized pages, if `section` does not determine it. */
  phoneTab?: PhoneTab;
}
export interface RouteEntry extends RouteSurroundings {
  name: string;
  path: string;
  component: ComponentType;
  /** Loads the screen's code before it is rendered. */
  preload?: () => Promise<unknown>;
  requiresAuth: boolean;
  /** Its name in the sidebar. */
  title: string;
}
export interface RouterConfig {
  routes: readonly RouteEntry[];
  initialRoute?: string;
  /** Not read: `renderer/DesktopRoutes.tsx` itself opens "/404" for unknown addresses. */
  fallbackRoute?: string;
}
interface RouterState {
  currentRoute: string;
  currentParams: RouteParams;
  history: string[];
  index: number;
}
export interface RouterAdapter {
  navigate(route: string, options?: NavigateOptions): void;
  goBack(): void;
  canGoBack(): boolean;
  getCurrentRoute(): string;
  getCurrentParams(): RouteParams;
  isCurrentRoute(route: string): boolean;
}

/**
 * Looks up routes and lets an adapter navigate. The page's address is authoritative; the router's own history
 * is only a copy.
 */
export class SimpleRouter {
  /** By name and by path. */
  #routesByKey = new Map<string, RouteEntry>();
  #routes: readonly RouteEntry[] = [];
  #listeners = new Set<() => void>();
  #adapter: RouterAdapter | null = null;
  #state: RouterState;

  constructor(config: RouterConfig) {
    this.initializeRoutes(config.routes);
    this.#state = {
      currentRoute: config.initialRoute ?? config.routes[0]?.path ?? '/',
      currentParams: {},
      history: [],
      index: -1,
    };
  }

  initializeRoutes(routes: readonly RouteEntry[]): void {
    this.#routes = routes;
    for (const route of routes) {
      this.#routesByKey.set(route.name, route);
      this.#routesByKey.set(route.path, route);
    }
  }

  setAdapter(adapter: RouterAdapter): void {
    this.#adapter = adapter;
  }

  get hasAdapter(): boolean {
    return this.#adapter !== null;
  }

  addListener(listener: () => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  notifyListeners(): void {
    for (const listener of this.#listeners) listener();
  }

  normalizeRouteLookupKey = (key: string): string => (key.startsWith('/') ? withoutQuery(key) : key);

  getRouteConfig(key: string): RouteEntry | undefined {
    const bare = this.normalizeRouteLookupKey(key);
    return (
      this.#routesByKey.get(bare) ??
      (bare.startsWith('/') ? this.#routes.find((route) => routePathMatches(route.path, bare)) : undefined)
    );
  }

  getAllRoutes(): RouteEntry[] {
    return [...new Map(this.#routes.map((route) => [route.name, route])).values()];
  }

  hasRoute = (key: string): boolean => this.#routesByKey.has(key);
  requiresAuth = (key: string): boolean => this.#routesByKey.get(key)?.requiresAuth ?? true;
  getPublicRoutes = (): string[] =>
    this.getAllRoutes()
      .filter((route) => !route.requiresAuth)
      .map((route) => route.path);

  navigate(key: string, options: NavigateOptions = {}): void {
    const route = this.getRouteConfig(key);
    if (!route) {
      console.warn(`Route ${key} not found`);
      return;
    }
    // A name opens the route without parameters: "Chat" opens "/chat", not "/chat/:chatId?".
    const path = key.startsWith('/') ? key : route.path.replace(/\/:.*/, '');
    const target = withoutQuery(path);
    this.#state = {
      ...this.#state,
      ...this.#nextHistory(target, options),
      currentRoute: target,
      currentParams: options.params ?? {},
    };
    this.#adapter?.navigate(path, options);
    this.notifyListeners();
  }

  #nextHistory(target: string, { replace, reset }: NavigateOptions): Pick<RouterState, 'history' | 'index'> {
    const { history, index } = this.#state;
    // After a reload this history is empty, although the browser's is not.
    if (reset || !history.length) return { history: [target], index: 0 };
    if (replace) return { history: history.with(index, target), index };
    return { history: [...history.slice(0, index + 1), target], index: index + 1 };
  }

  goBack(): void {
    if (!this.canGoBack()) return;
    const index = Math.max(0, this.#state.index - 1);
    this.#state = {
      ...this.#state,
      index,
      currentRoute: this.#state.history[index] ?? this.#state.currentRoute,
      currentParams: {},
    };
    this.#adapter?.goBack();
    this.notifyListeners();
  }

  canGoBack = (): boolean => this.#adapter?.canGoBack() ?? this.#state.index > 0;
  getCurrentRoute = (): string =>
    this.#adapter?.getCurrentRoute() ?? (getNormalizedWebPathFromWindow() || this.#state.currentRoute);
  getCurrentParams = (): RouteParams => this.#adapter?.getCurrentParams() ?? this.#state.currentParams;

  isCurrentRoute(key: string): boolean {
    const route = this.getRouteConfig(key);
    return route !== undefined && routePathMatches(route.path, this.getCurrentRoute());
  }

  getState = (): RouterState => ({ ...this.#state, history: [...this.#state.history] });
  getRouteNameByPath = (path: string): string | undefined => this.#routesByKey.get(path)?.name;
}

let globalRouter: SimpleRouter | null = null;
export function createSimpleRouter(config: RouterConfig): SimpleRouter {
  globalRouter = new SimpleRouter(config);
  return globalRouter;
}
export const getGlobalRouter = (): SimpleRouter | null => globalRouter;
/** Returns the route table's entry for an address. */
export const routeOf = (path: string): RouteEntry | undefined => globalRouter?.getRouteConfig(path);

/**
 * Whether a page is public and fills the window, such as the terms or a shared chat. The sign-in dialog does not open
 * automatically above it.
 */
export function isPublicPage(path: string): boolean {
  const route = routeOf(path);
  return route?.requiresAuth === false && route.frame === 'window';
}
