import type { ComponentType } from 'react';
import { getNormalizedWebPathFromWindow, routePathMatches, withoutQuery } from './web-path';

export type RouteParams = Record<string, string>;
export interface NavigateOptions {
  params?: RouteParams;
  replace?: boolean;
  reset?: boolean;
}
/** The areas of the client that the sidebar names. */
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

/** What surrounds a screen. */
export interface RouteSurroundings {
  /** The stores around it: all of a signed-in user's, the sign-in's alone, or none. */
  stores: 'business' | 'sign-in' | 'none';
  /** Beside the sidebar, or filling the window. */
  frame: 'sidebar' | 'window';
  /** The area that lights up in the sidebar: empty for none, left out where the last one stays. */
  section?: SectionId | '';
  /** The tab of a phone-wide page, where it is another than the area. */
  phoneTab?: PhoneTab;
}
export interface RouteEntry extends RouteSurroundings {
  name: string;
  path: string;
  component: ComponentType;
  /** Fetches the screen before it is drawn. */
  preload?: () => Promise<unknown>;
  requiresAuth: boolean;
  title: string;
}
export interface RouterConfig {
  routes: readonly RouteEntry[];
  initialRoute?: string;
  fallbackRoute?: string;
}
export interface RouterState {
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
 * Knows the route table and hands the actual move to an adapter. Its own history is bookkeeping: the page's
 * address is the truth.
 */
export class SimpleRouter {
  #routes = new Map<string, RouteEntry>();
  #all: readonly RouteEntry[] = [];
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
    this.#all = routes;
    for (const route of routes) {
      this.#routes.set(route.name, route);
      this.#routes.set(route.path, route);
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
      this.#routes.get(key) ??
      this.#routes.get(bare) ??
      (bare.startsWith('/') ? this.#all.find((route) => routePathMatches(route.path, bare)) : undefined)
    );
  }

  getAllRoutes(): RouteEntry[] {
    return [...new Map(this.#all.map((route) => [route.name, route])).values()];
  }

  hasRoute = (key: string): boolean => this.#routes.has(key);
  requiresAuth = (key: string): boolean => this.#routes.get(key)?.requiresAuth ?? true;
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
    const target = key.startsWith('/') ? withoutQuery(key) : route.path;
    this.#state = {
      ...this.#state,
      ...this.#historyAfter(target, options),
      currentRoute: target,
      currentParams: options.params ?? {},
    };
    this.#adapter?.navigate(key, options);
    this.notifyListeners();
  }

  #historyAfter(target: string, { replace, reset }: NavigateOptions): Pick<RouterState, 'history' | 'index'> {
    const { history, index } = this.#state;
    // Whoever goes back right after a reload leaves what this history knows.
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
    if (!route) return false;
    const current = this.getCurrentRoute();
    return current === route.path || current === key || routePathMatches(route.path, current);
  }

  getState = (): RouterState => ({ ...this.#state, history: [...this.#state.history] });
  getRouteNameByPath = (path: string): string | undefined => this.#routes.get(path)?.name;
}

let globalRouter: SimpleRouter | null = null;
export function createSimpleRouter(config: RouterConfig): SimpleRouter {
  globalRouter = new SimpleRouter(config);
  return globalRouter;
}
export const getGlobalRouter = (): SimpleRouter | null => globalRouter;
/** The row of the route table that an address belongs to. */
export const routeOf = (path: string): RouteEntry | undefined => globalRouter?.getRouteConfig(path);

/** Terms, a shared page: whoever came to read it reads it undisturbed, signed in or not. */
export function isForEverybody(path: string): boolean {
  const route = routeOf(path);
  return route?.requiresAuth === false && route.frame === 'window';
}
