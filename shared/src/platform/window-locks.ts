/**
 * Locks that all windows of the device share. The browser releases those of a closed window. Pages without a secure origin have
 * none, so nobody waits there.
 */

/** Holds a lock until the returned function is called. Several windows can hold the same one. */
export function holdLock(name: string): () => void {
  let release: (() => void) | undefined;
  const released = new Promise<void>((resolve) => (release = resolve));
  navigator.locks?.request(name, { mode: 'shared' }, () => released).catch(() => undefined);
  return () => release?.();
}

/** Resolves when no window holds the lock. */
export async function untilReleased(name: string): Promise<void> {
  await navigator.locks?.request(name, () => undefined).catch(() => undefined);
}

/** Waits until no window holds the lock, and holds it alone until the returned function is called. */
export const takeLock = (name: string): Promise<() => void> =>
  new Promise((resolve) => {
    const hold = () => new Promise<void>(resolve);
    const proceed = () => resolve(() => undefined);
    if (navigator.locks) navigator.locks.request(name, hold).catch(proceed);
    else proceed();
  });
