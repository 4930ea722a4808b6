import type { Call } from './call';
import { pathTest } from './path-test';

type Answer = unknown;
export type Handler = (call: Call) => Answer;
const METHODS = ['get', 'post', 'put', 'patch', 'delete'] as const;
type Methods = Record<(typeof METHODS)[number], (path: string, handler: Handler) => void>;

/**
 * Adds routes. `on.get('/chats/:id', …)` answers below the REST base and only to somebody signed in;
 * `on.open` also answers guests; `on.root` and `on.root.open` take paths below the world itself.
 * A name with a star (`:path*`) takes the rest of the path with its slashes.
 */
export interface Routes extends Methods {
  open: Methods;
  root: Methods & { open: Methods };
}

export interface Route {
  method: string;
  pattern: string;
  open: boolean;
  handler: Handler;
  match(path: string): Record<string, string> | null;
  /** Fixed parts count more than names, so `/chats/new` wins over `/chats/:id`. */
  weight: string;
}

const weigh = (pattern: string) =>
  pattern
    .split('/')
    .map((piece) => (piece.includes('*') ? '0' : piece.startsWith(':') ? '1' : '2'))
    .join('');

/** The REST base below a world. */
export const REST = '/web';

/** A path as routes name it when it belongs to an interface; null for the pages and files of the web site. */
export function interfacePath(path: string): string | null {
  if (path.startsWith(`${REST}/`)) return path.slice(REST.length);
  return /^\/(auth\/v1|storage|functions)\//.test(path) ? path : null;
}

export class Router {
  private routes: Route[] = [];

  readonly on: Routes = {
    ...this.methods(REST, false),
    open: this.methods(REST, true),
    root: { ...this.methods('', false), open: this.methods('', true) },
  };

  private methods(base: string, open: boolean): Methods {
    const add = (method: string) => (path: string, handler: Handler) => {
      const pattern = base + path;
      this.routes.push({
        method: method.toUpperCase(),
        pattern,
        open,
        handler,
        match: pathTest(pattern),
        weight: weigh(pattern),
      });
      this.routes.sort((a, b) => b.weight.localeCompare(a.weight));
    };
    return Object.fromEntries(METHODS.map((method) => [method, add(method)])) as Methods;
  }

  find(method: string, path: string): { route: Route; params: Record<string, string> } | null {
    for (const route of this.routes) {
      const params = route.method === method ? route.match(path) : null;
      if (params) return { route, params };
    }
    return null;
  }
}

/** The default export of a domain's `routes.ts`. */
export const routes = (add: (on: Routes) => void): ((on: Routes) => void) => add;
