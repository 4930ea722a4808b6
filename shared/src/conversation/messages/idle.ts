/**
 * Runs `work` when the browser is idle, at the latest after `timeoutMs`; without idle callbacks, after
 * `fallbackDelayMs`.
 */
export function whenIdle(
  work: () => void,
  { timeoutMs, fallbackDelayMs }: { timeoutMs: number; fallbackDelayMs: number },
): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work, { timeout: timeoutMs });
  else setTimeout(work, fallbackDelayMs);
}
