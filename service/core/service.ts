import { json, notServed, refused, Refusal } from './answers';
import { Call } from './call';
import { frozenClock, type Clock } from './clock';
import { allowReading, preflight } from './cors';
import { answerOf, ConnectionLost, Faults } from './faults';
import { settleJobs } from './jobs';
import { interfacePath, Router, type Routes } from './router';
import { findSession } from './sessions';
import type { Asked, Service, Site } from './types';
import { World, type WorldData } from './world';

export type { Service } from './types';

/** Every domain's routes; a new folder with a `routes.ts` is found by itself. */
const domains = import.meta.glob<(on: Routes) => void>('../*/routes.ts', { eager: true, import: 'default' });
const router = new Router();
for (const add of Object.values(domains)) add(router.on);

export interface ServiceOptions {
  clock?: Clock;
  /** Changes the fresh world before its first request. */
  seed?(world: World): void;
  /** A stored world to go on with. */
  data?: WorldData;
  site?: Site;
  log?(line: string): void;
}

const REMEMBERED = 300;

export function createService(options: ServiceOptions = {}): Service {
  const { clock = frozenClock(), log = (line) => console.warn(line) } = options;
  const fresh = (data?: WorldData) => {
    const world = new World(clock, data);
    if (!data) options.seed?.(world);
    return world;
  };

  async function answer(request: Request, base: string, path: string, entry: Asked): Promise<Response> {
    const named = interfacePath(path);
    const fault = named ? service.faults.strike(request.method, named) : undefined;
    const failure = fault && !fault.afterwards && (await answerOf(fault));
    const raw = request.method === 'GET' ? new Uint8Array() : new Uint8Array(await request.arrayBuffer());
    if (failure) return failure;
    // A page loads hundreds of script files, whose content does not depend on the world.
    const isSiteFile = !named && /\.\w+$/.test(path);
    if (!isSiteFile) settleJobs(service.world);
    const hit = router.find(request.method, path);
    if (!hit) throw notServed();
    const session = findSession(service.world, request);
    const call = new Call(service, request, base, path, hit.params, raw, session);
    call.cutAfter = fault?.cutAfter;
    entry.body = raw.length && request.headers.get('content-type')?.includes('json') ? call.body : undefined;
    if (!hit.route.open && !session) throw new Refusal(401, '登录已过期，请重新登录');
    if (session?.view_only && request.method !== 'GET') throw new Refusal(403, '会话只读', 20003);
    const result = await hit.route.handler(call);
    if (request.method !== 'GET') service.world.changes += 1;
    const response = result instanceof Response ? result : json(result);
    // A stream breaks by itself.
    const isStream = response.headers.get('content-type')?.includes('event-stream');
    if (fault?.cutAfter === 0 && !isStream) throw new ConnectionLost();
    return (fault?.afterwards && (await answerOf(fault))) || response;
  }

  const service: Service = {
    world: fresh(options.data),
    clock,
    faults: new Faults(),
    asked: [],
    site: options.site,
    reset() {
      service.world = fresh();
      service.faults.clear();
      service.asked.length = 0;
    },
    async fetch(request) {
      if (request.method === 'OPTIONS') return allowReading(request, preflight());
      const { origin, pathname, search } = new URL(request.url);
      const [prefix = ''] = /^\/w\/[^/]+/.exec(pathname) ?? [];
      const path = pathname.slice(prefix.length) || '/';
      const entry: Asked = {
        method: request.method,
        path: interfacePath(path) ?? path,
        query: search.slice(1),
        status: 0,
        at: clock.now(),
        body: undefined,
      };
      service.asked.push(entry);
      if (service.asked.length > REMEMBERED) service.asked.shift();
      const done = await answer(request, origin + prefix, path, entry).catch((error: unknown) => {
        if (error instanceof Refusal) {
          if (error.status === 501) log(`service: nothing answers ${request.method} ${path}`);
          return refused(error);
        }
        if (error instanceof ConnectionLost) throw error;
        log(
          `service: ${request.method} ${path} failed: ${error instanceof Error ? error.stack : String(error)}`,
        );
        return refused(new Refusal(500, '服务内部错误'));
      });
      entry.status = done.status;
      return allowReading(request, done);
    },
  };
  return service;
}
