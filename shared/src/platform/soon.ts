const LONGEST_WAIT_MS = 500;

/** Runs after the next picture, when the page has a moment; what it returns takes it back. */
export function soon(work: () => void): () => void {
  let idle = 0;
  const frame = requestAnimationFrame(() => {
    if (typeof requestIdleCallback === 'function')
      idle = requestIdleCallback(work, { timeout: LONGEST_WAIT_MS });
    else work();
  });
  return () => {
    cancelAnimationFrame(frame);
    if (idle) cancelIdleCallback(idle);
  };
}
