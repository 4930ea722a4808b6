/**
 * Runs `work` when the browser is idle, at the latest after `timeout`; without idle callbacks, after
 * `fallbackDelay`.
 */
export function whenIdle(work: () => void, timeout: number, fallbackDelay: number): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work, { timeout });
  else setTimeout(work, fallbackDelay);
}
