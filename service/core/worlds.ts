import { realClock, type RealClock } from './clock';
import { createService } from './service';
import type { Service, Site } from './types';
import { sessions, type Session } from './sessions';
import type { WorldData } from './world';

interface Stored {
  data: WorldData;
  ahead: number;
}
export type StoredWorlds = Record<string, Stored>;

export interface Worlds {
  fetch(request: Request): Promise<Response>;
  /** Everything that a restart needs. */
  store(): StoredWorlds;
  /** A number that grows with every change. */
  changes(): number;
  /** Current sessions, for a new instance that starts with fresh seeds. */
  signedIn(): Record<string, Session[]>;
}

/** Serves `/w/<world>/…`; each world is created on its first request, so parallel tests do not share data. */
export function createWorlds(
  options: { site?: Site; stored?: StoredWorlds; signedIn?: Record<string, Session[]> } = {},
): Worlds {
  const open = new Map<string, { service: Service; clock: RealClock }>();
  function openWorld(name: string): Service {
    const existing = open.get(name);
    if (existing) return existing.service;
    const stored = options.stored?.[name];
    const clock = realClock(stored?.ahead);
    const service = createService({ clock, data: stored?.data, site: options.site });
    const signedIn = options.signedIn?.[name];
    if (signedIn && !stored) service.world.set(sessions, signedIn);
    open.set(name, { service, clock });
    return service;
  }
  for (const name of Object.keys(options.stored ?? {})) openWorld(name);

  return {
    async fetch(request) {
      const { pathname, origin } = new URL(request.url);
      const name = /^\/w\/([\w-]+)(?:\/|$)/.exec(pathname)?.[1];
      // The client requests its own pictures at the root of the server.
      if (pathname.startsWith('/assets/'))
        return openWorld('local').fetch(new Request(`${origin}/w/local${pathname}`));
      if (!name) return Response.redirect(`${origin}/w/local/standin`, 302);
      return openWorld(name).fetch(request);
    },
    store: () =>
      Object.fromEntries(
        [...open].map(([name, { service, clock }]) => [
          name,
          { data: service.world.data, ahead: clock.ahead },
        ]),
      ),
    changes: () => [...open.values()].reduce((sum, { service }) => sum + service.world.changes, open.size),
    signedIn: () =>
      Object.fromEntries([...open].map(([name, { service }]) => [name, service.world.get(sessions)])),
  };
}
