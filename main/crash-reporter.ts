import * as Sentry from '@sentry/electron/main';
import { session } from 'electron';
import { CRASH_REPORT_OPTIONS } from '@/platform/crash-report-options';

/** Starts the crash reporter. Returns a function that sends pending reports. */
export function startReporter(dsn: string, partitions: string[]): (limit: number) => PromiseLike<boolean> {
  Sentry.init({
    dsn,
    ...CRASH_REPORT_OPTIONS,
    // The client page has its own reporter and no connection to this one.
    ipcMode: Sentry.IPCMode.Classic,
    getSessions: () => [session.defaultSession, ...partitions.map((name) => session.fromPartition(name))],
  });
  return Sentry.flush;
}
