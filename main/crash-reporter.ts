import * as Sentry from '@sentry/electron/main';
import { session } from 'electron';
import { scrubAddresses } from '@/platform/scrub-address';

/** Addresses may carry codes and tokens: every text of a report, breadcrumbs too, loses them before it leaves. */
const scrubbed = <Report>(report: Report): Report =>
  JSON.parse(scrubAddresses(JSON.stringify(report))) as Report;

/** Returns what sends the reports that wait. */
export function startReporter(dsn: string, partitions: string[]): (limit: number) => PromiseLike<boolean> {
  Sentry.init({
    dsn,
    dataCollection: {
      userInfo: false,
      cookies: false,
      httpHeaders: false,
      httpBodies: [],
      urlQueryParams: false,
    },
    tracesSampleRate: 0.1,
    profileSessionSampleRate: 0.1,
    profileLifecycle: 'trace',
    // The client page has a reporter of its own and no way to this one.
    ipcMode: Sentry.IPCMode.Classic,
    getSessions: () => [session.defaultSession, ...partitions.map((name) => session.fromPartition(name))],
    beforeSend: scrubbed,
    beforeSendSpan: scrubbed,
    beforeSendLog: scrubbed,
  });
  return Sentry.flush;
}
