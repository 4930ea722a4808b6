const MAX_DELAY_MS = 500;

/** Runs a callback after the next paint when the page is idle; returns the function to cancel it. */
export function runWhenIdle(callback: () => void): () => void {
  let idle = 0;
  const frame = requestAnimationFrame(() => {
    if (typeof requestIdleCallback === 'function')
      idle = requestIdleCallback(callback, { timeout: MAX_DELAY_MS });
    else callback();
  });
  return () => {
    cancelAnimationFrame(frame);
    if (idle) cancelIdleCallback(idle);
  };
}
