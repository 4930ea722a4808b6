/** Sent by `come-back.ts`. */
export const COME_BACK = 'comeback';
const RETURNS = ['focus', 'online', COME_BACK] as const;

/** For what is much to read: short enough to find what a colleague has just done and speaks of. */
export const AWAY_MS = 30_000;

/**
 * Calls `look` when the user comes back to the window, or the machine has woken up: people and other devices may have
 * changed things meanwhile. Gives the way to stop.
 *
 * @param restMs so long after one look there is no other, unless the network has come back: a computer that wakes up shows
 *   the window some seconds before, and what was looked for then was not found
 */
export function onReturn(look: () => void, restMs = 0): () => void {
  let lookedAt = Date.now();
  const come = ({ type }: Event) => {
    // The clock may have been put back.
    if (type !== 'online' && Math.abs(Date.now() - lookedAt) < restMs) return;
    lookedAt = Date.now();
    look();
  };
  for (const name of RETURNS) window.addEventListener(name, come);
  return () => {
    for (const name of RETURNS) window.removeEventListener(name, come);
  };
}
