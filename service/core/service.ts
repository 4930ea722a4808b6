import { json, notImplemented, errorResponse, HttpError } from './responses';
import { Call } from './call';
import { frozenClock, type Clock } from './clock';
import { withCorsHeaders, preflight } from './cors';
import { faultResponse, ConnectionLost, Faults } from './faults';
import { finishDueJobs } from './jobs';
import { apiPath, Router, type Routes } from './router';
import { findSession } from './sessions';
import type { ReceivedRequest, Service, Site } from './types';
import { World, type WorldData } from './world';

export type { Service } from './types';

/** All files of the domains; those with a default export add routes. */
const files = import.meta.glob<{ default?: (on: Routes) => void }>(
  ['../*/**/*.ts', '!../core/**', '!**/*.test.ts'],
  { eager: true },
);
const router = new Router();
for (const file of Object.values(files)) file.default?.(router.on);

export interface ServiceOptions {
  clock?: Clock;
  /** Changes the fresh world before its first request. */
  seed?(world: World): void;
  /** A stored world to continue with. */
  data?: WorldData;
  site?: Site;
  log?(line: string): void;
}

const MAX_RECORDED_REQUESTS = 300;

export function createService(options: ServiceOptions = {}): Service {
  const { clock = frozenClock(), log = (line) => console.warn(line) } = options;
  const createWorld = (data?: WorldData) => {
    const world = new World(clock, data);
    if (!data) options.seed?.(world);
    return world;
  };

  async function handle(request: Request, base: string, path: string, entry: ReceivedRequest) {
    const apiRoute = apiPath(path);
    const fault = apiRoute ? service.faults.take(request.method, apiRoute) : undefined;
    const earlyResponse = fault && !fault.afterwards && (await faultResponse(fault));
    const raw = request.method === 'GET' ? new Uint8Array() : new Uint8Array(await request.arrayBuffer());
    // Only now, after the body has arrived: a fault does not cut off an upload.
    if (earlyResponse) return earlyResponse;
    // Static files do not depend on the world, and a page loads hundreds of them.
    const isSiteFile = !apiRoute && /\.\w+$/.test(path);
    if (!isSiteFile) finishDueJobs(service.world);
    const match = router.find(request.method, path);
    if (!match) throw notImplemented();
    const session = findSession(service.world, request);
    const call = new Call(service, request, base, path, match.params, raw, session);
    call.cutAfter = fault?.cutAfter;
    entry.body = raw.length && request.headers.get('content-type')?.includes('json') ? call.body : undefined;
    if (!match.route.open && !session) throw new HttpError(401, '登录已过期，请重新登录');
    if (session?.view_only && request.method !== 'GET') throw new HttpError(403, '会话只读', 20003);
    const result = await match.route.handler(call);
    if (request.method !== 'GET') service.world.changes += 1;
    const response = result instanceof Response ? result : json(result);
    // A stream applies `cutAfter` itself.
    const isStream = response.headers.get('content-type')?.includes('event-stream');
    if (fault?.cutAfter === 0 && !isStream) throw new ConnectionLost();
    return (fault?.afterwards && (await faultResponse(fault))) || response;
  }

  const service: Service = {
    world: createWorld(options.data),
    clock,
    faults: new Faults(),
    requests: [],
    site: options.site,
    reset() {
      service.world = createWorld();
      service.faults.clear();
      service.requests.length = 0;
    },
    async fetch(request) {
      if (request.method === 'OPTIONS') return withCorsHeaders(request, preflight());
      const { origin, pathname, search } = new URL(request.url);
      const [prefix = ''] = /^\/w\/[^/]+/.exec(pathname) ?? [];
      const path = pathname.slice(prefix.length) || '/';
      const entry: ReceivedRequest = {
        method: request.method,
        path: apiPath(path) ?? path,
        query: search.slice(1),
        status: 0,
        at: clock.now(),
        body: undefined,
      };
      service.requests.push(entry);
      if (service.requests.length > MAX_RECORDED_REQUESTS) service.requests.shift();
      const response = await handle(request, origin + prefix, path, entry).catch((error: unknown) => {
        if (error instanceof HttpError) {
          if (error.status === 501) log(`service: no route for ${request.method} ${path}`);
          return errorResponse(error);
        }
        if (error instanceof ConnectionLost) throw error;
        log(
          `service: ${request.method} ${path} failed: ${error instanceof Error ? error.stack : String(error)}`,
        );
        return errorResponse(new HttpError(500, '服务内部错误'));
      });
      entry.status = response.status;
      return withCorsHeaders(request, response);
    },
  };
  return service;
}
