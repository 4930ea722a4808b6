import type { Deployment } from './deployment';
import { BACKGROUND_PARTITION } from './partitions';
import { MAIN_PARTITION } from './window';

let flush: ((limit: number) => PromiseLike<unknown>) | undefined;

/** Starts only where the deployment has an endpoint; must be asked before the platform is ready. */
export async function startCrashReporting({ CRASH_REPORT_DSN: dsn }: Deployment): Promise<void> {
  if (!dsn) return;
  try {
    const { startReporter } = await import('./crash-reporter');
    flush = startReporter(dsn, [MAIN_PARTITION, BACKGROUND_PARTITION]);
  } catch (error) {
    console.error('[host] Crash reporting did not start:', error);
  }
}

/** Lets the reporter send what it holds, for at most so many milliseconds. */
export async function flushCrashReports(limit: number): Promise<void> {
  try {
    await flush?.(limit);
  } catch {
    // What was not sent now is sent after the next start.
  }
}
