/** Sent by `come-back.ts`. */
export const COME_BACK = 'comeback';
const RETURNS = ['focus', 'online', COME_BACK] as const;

/** For what is much to read: short enough to find what a colleague has just done and speaks of. */
export const AWAY_MS = 30_000;

/**
 * Calls `look` when the user comes back to the window, or the machine has woken up: people and other devices may have
 * changed things meanwhile. Gives the way to stop.
 *
 * @param restMs so long after one look there is no other. What was looked for before the network was there does not count: a
 *   computer that wakes up shows the window some seconds earlier.
 */
export function onReturn(look: () => void, restMs = 0): () => void {
  let lookedAt = Date.now();
  const come = ({ type }: Event) => {
    // The clock may have been put back.
    const restedMs = Math.abs(Date.now() - lookedAt);
    // The browser may not have noticed yet that there was none.
    const isLate = type === 'online' && restedMs < AWAY_MS;
    if (restedMs < restMs && !isLate) return;
    if (navigator.onLine && !isLate) lookedAt = Date.now();
    look();
  };
  for (const name of RETURNS) window.addEventListener(name, come);
  return () => {
    for (const name of RETURNS) window.removeEventListener(name, come);
  };
}
