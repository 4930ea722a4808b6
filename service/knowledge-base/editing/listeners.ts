import type { World } from '../../core/world';

/** One open stream: what it still has to send, and how it is woken for it. */
export interface Listener {
  frames: Record<string, unknown>[];
  /** The session has been replaced. */
  ended: boolean;
  wake(): void;
}

const listening = new WeakMap<World, Map<string, Set<Listener>>>();

function listenersOf(world: World, session: string): Set<Listener> {
  const all = listening.get(world) ?? new Map<string, Set<Listener>>();
  listening.set(world, all);
  const own = all.get(session) ?? new Set<Listener>();
  all.set(session, own);
  return own;
}

export function listen(world: World, session: string): { listener: Listener; leave(): void } {
  const listener: Listener = { frames: [], ended: false, wake: () => undefined };
  const all = listenersOf(world, session);
  all.add(listener);
  return { listener, leave: () => void all.delete(listener) };
}

export function send(world: World, session: string, frame: Record<string, unknown>): void {
  for (const listener of listenersOf(world, session)) {
    listener.frames.push(frame);
    listener.wake();
  }
}

export function endStreams(world: World, session: string): void {
  for (const listener of listenersOf(world, session)) {
    listener.ended = true;
    listener.wake();
  }
}

/** There is something new to wait for. */
export function wakeStreams(world: World, session: string): void {
  for (const listener of listenersOf(world, session)) listener.wake();
}
