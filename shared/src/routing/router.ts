import type { ComponentType } from 'react';
import { getNormalizedWebPathFromWindow, routePathMatches, withoutQuery } from './web-path';

export type RouteParams = Record<string, string>;
export interface NavigateOptions {
  params?: RouteParams;
  replace?: boolean;
  reset?: boolean;
}
export interface RouteEntry {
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
      this.#all.find((route) => route.path.includes(':') && routePathMatches(route.path, bare))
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
    if (reset || (replace && index < 0)) return { history: [target], index: 0 };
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
