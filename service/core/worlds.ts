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
  /** Everything that a restart needs, and a number that grows when it has changed. */
  store(): StoredWorlds;
  changes(): number;
  /** Who is signed in, for a successor that starts with fresh seeds. */
  signedIn(): Record<string, Session[]>;
}

/** Serves `/w/<world>/…`; each world begins when it is first asked for, so that parallel tests never meet. */
export function createWorlds(
  options: { site?: Site; stored?: StoredWorlds; signedIn?: Record<string, Session[]> } = {},
): Worlds {
  const open = new Map<string, { service: Service; clock: RealClock }>();
  function enter(name: string): Service {
    const known = open.get(name);
    if (known) return known.service;
    const stored = options.stored?.[name];
    const clock = realClock(stored?.ahead);
    const service = createService({ clock, data: stored?.data, site: options.site });
    const carried = options.signedIn?.[name];
    if (carried && !stored) service.world.set(sessions, carried);
    open.set(name, { service, clock });
    return service;
  }
  for (const name of Object.keys(options.stored ?? {})) enter(name);

  return {
    async fetch(request) {
      const { pathname, origin } = new URL(request.url);
      const name = /^\/w\/([\w-]+)(?:\/|$)/.exec(pathname)?.[1];
      // The client asks for its own pictures at the root of whatever serves it.
      if (pathname.startsWith('/assets/'))
        return enter('local').fetch(new Request(`${origin}/w/local${pathname}`));
      if (!name) return Response.redirect(`${origin}/w/local/standin`, 302);
      return enter(name).fetch(request);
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
