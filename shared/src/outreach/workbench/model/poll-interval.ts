export const WORKBENCH_FAST_POLL_MS = 4000;
export const WORKBENCH_IDLE_POLL_MS = 12_000;

/** The board is read again soon while something of it is being worked on. */
export const resolveWorkbenchPollIntervalMs = (work: {
  hasPendingPlanning: boolean;
  hasPoolFillRunning: boolean;
  hasBatchRunning: boolean;
}): number => (Object.values(work).some(Boolean) ? WORKBENCH_FAST_POLL_MS : WORKBENCH_IDLE_POLL_MS);
