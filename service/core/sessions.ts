import { DAY } from './clock';
import { defineData, type World } from './world';

export interface Session {
  token: string;
  refresh_token: string;
  user_id: string;
  /** Milliseconds since the epoch. */
  expires: number;
  /** Read-only, for a page that shows another user's account. */
  view_only?: boolean;
}

export const sessions = defineData('sessions', (): Session[] => []);

export function openSession(world: World, user_id: string, { view_only = false, lasts = 30 * DAY } = {}) {
  const session: Session = {
    token: crypto.randomUUID(),
    refresh_token: crypto.randomUUID(),
    user_id,
    expires: world.clock.now() + lasts,
    ...(view_only ? { view_only } : {}),
  };
  world.get(sessions).push(session);
  return session;
}

export function findSession(world: World, request: Request): Session | undefined {
  const token = /^Bearer\s+(.+)$/i.exec(request.headers.get('authorization') ?? '')?.[1];
  return world
    .get(sessions)
    .find((session) => session.token === token && session.expires > world.clock.now());
}
