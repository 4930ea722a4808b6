/** Dispatched by `detect-return.ts`. */
export const RETURN_EVENT = 'comeback';
const RETURN_EVENTS = ['focus', 'online', RETURN_EVENT] as const;

/** Minimum interval between refreshes of larger data; short enough to see recent changes of colleagues. */
export const MIN_AWAY_MS = 30_000;

/** A computer that wakes up causes several events within this time. */
const SAME_RETURN_MS = 5000;

/**
 * Calls back when the user returns to the window or the computer wakes up, to refresh data that others may have
 * changed. Returns the function to unsubscribe.
 *
 * @param minIntervalMs minimum time between two calls. A call without a network does not count: when a computer wakes
 *   up, the window gets the focus some seconds before the network is available.
 */
export function onReturn(callback: () => void, minIntervalMs = 0): () => void {
  let lastCall = Date.now();
  let lastType = 'focus';
  const onEvent = ({ type }: Event) => {
    // Absolute, because the system clock may have been set back.
    const elapsedMs = Math.abs(Date.now() - lastCall);
    // The previous call probably failed, even if `navigator.onLine` was still true.
    const isNetworkBack = type === 'online' && elapsedMs < MIN_AWAY_MS;
    const isSameReturn = type !== lastType && elapsedMs < SAME_RETURN_MS;
    if ((elapsedMs < minIntervalMs || isSameReturn) && !isNetworkBack) return;
    lastType = type;
    if (navigator.onLine && !isNetworkBack) lastCall = Date.now();
    callback();
  };
  for (const name of RETURN_EVENTS) window.addEventListener(name, onEvent);
  return () => {
    for (const name of RETURN_EVENTS) window.removeEventListener(name, onEvent);
  };
}
