/** Runs when the page has nothing better to do, at the latest after `timeout`. */
export function whenIdle(work: () => void, timeout: number, otherwise: number): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work, { timeout });
  else setTimeout(work, otherwise);
}
