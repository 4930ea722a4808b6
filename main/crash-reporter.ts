import * as Sentry from '@sentry/electron/main';
import { session } from 'electron';
import { CRASH_REPORT_OPTIONS } from '@/platform/crash-report-options';

/** Returns what sends the reports that wait. */
export function startReporter(dsn: string, partitions: string[]): (limit: number) => PromiseLike<boolean> {
  Sentry.init({
    dsn,
    ...CRASH_REPORT_OPTIONS,
    // The client page has a reporter of its own and no way to this one.
    ipcMode: Sentry.IPCMode.Classic,
    getSessions: () => [session.defaultSession, ...partitions.map((name) => session.fromPartition(name))],
  });
  return Sentry.flush;
}
