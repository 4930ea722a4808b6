export const WORKBENCH_FAST_POLL_MS = 4000;
export const WORKBENCH_IDLE_POLL_MS = 12_000;

/** Polls faster while planning, a pool fill or a batch is running. */
export const resolveWorkbenchPollIntervalMs = (work: {
  hasPendingPlanning: boolean;
  hasPoolFillRunning: boolean;
  hasBatchRunning: boolean;
}): number => (Object.values(work).some(Boolean) ? WORKBENCH_FAST_POLL_MS : WORKBENCH_IDLE_POLL_MS);
