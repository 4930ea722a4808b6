import type { World } from '../../core';

/** An open stream: the frames that it still has to send, and a function to wake it. */
export interface Listener {
  frames: Record<string, unknown>[];
  /** The session was replaced by a new one. */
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

/** Makes the streams recompute when the next step is due. */
export function wakeStreams(world: World, session: string): void {
  for (const listener of listenersOf(world, session)) listener.wake();
}
