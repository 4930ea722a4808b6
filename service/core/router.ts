import type { Call } from './call';
import { compilePath } from './path-pattern';

export type Handler = (call: Call) => unknown;
const METHODS = ['get', 'post', 'put', 'patch', 'delete'] as const;
type Methods = Record<(typeof METHODS)[number], (path: string, handler: Handler) => void>;

/**
 * Adds routes. `on.get('/chats/:id', …)` is below the REST base and requires a signed-in user; `on.open` also
 * accepts guests; `on.root` and `on.root.open` take paths below the world itself. A name with a star
 * (`:path*`) matches the rest of the path with its slashes.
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
  /** Sort key: literal segments rank above parameters, so `/chats/new` wins over `/chats/:id`. */
  weight: string;
}

const weightOf = (pattern: string) =>
  pattern
    .split('/')
    .map((piece) => (piece.includes('*') ? '0' : piece.startsWith(':') ? '1' : '2'))
    .join('');

/** The REST base below a world. */
export const REST = '/web';

/** The path of an API call as routes name it; null for the pages and files of the web site. */
export function apiPath(path: string): string | null {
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
        match: compilePath(pattern),
        weight: weightOf(pattern),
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

/** The default export of each file with routes. */
export const routes = (add: (on: Routes) => void): ((on: Routes) => void) => add;
