import type { NavigateOptions, RouteParams, RouterAdapter } from './router';

/** For native phone apps, which have no address. Not used here, because this client always runs in a page. */
class SimpleMobileAdapter implements RouterAdapter {
  #history = ['/login'];
  #index = 0;
  #params: RouteParams = {};

  navigate(route: string, { params = {}, replace, reset }: NavigateOptions = {}): void {
    if (reset) this.#history = [route];
    else if (replace) this.#history[this.#index] = route;
    else this.#history = [...this.#history.slice(0, this.#index + 1), route];
    if (!replace || reset) this.#index = this.#history.length - 1;
    this.#params = params;
    console.info('[SimpleMobileAdapter] Navigated:', route);
  }

  goBack(): void {
    if (this.#index === 0) return;
    this.#index -= 1;
    this.#params = {};
  }
  canGoBack = (): boolean => this.#index > 0;
  getCurrentRoute = (): string => this.#history[this.#index] ?? '/login';
  getCurrentParams = (): RouteParams => this.#params;
  isCurrentRoute = (route: string): boolean => this.getCurrentRoute() === route;
}

export const createSimpleMobileAdapter = (): RouterAdapter => new SimpleMobileAdapter();
