import type { Deployment } from './deployment';
import { BACKGROUND_PARTITION } from './partitions';
import { MAIN_PARTITION } from './window';

let flush: ((limit: number) => PromiseLike<unknown>) | undefined;

/** Starts the crash reporter if the deployment has an endpoint. Must be called before the app is ready. */
export async function startCrashReporting({ CRASH_REPORT_DSN: dsn }: Deployment): Promise<void> {
  if (!dsn) return;
  try {
    const { startReporter } = await import('./crash-reporter');
    flush = startReporter(dsn, [MAIN_PARTITION, BACKGROUND_PARTITION]);
  } catch (error) {
    console.error('[host] Crash reporting did not start:', error);
  }
}

/** Sends pending reports, for at most `limit` milliseconds. */
export async function flushCrashReports(limit: number): Promise<void> {
  try {
    await flush?.(limit);
  } catch {
    // Unsent reports are sent after the next start.
  }
}
