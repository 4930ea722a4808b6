import * as Sentry from '@sentry/react';
import { scrubAddresses } from '@/platform/scrub-address';

/** Addresses may carry codes and tokens: every text of a report loses them before it leaves. */
const scrubbed = <Report>(report: Report): Report =>
  JSON.parse(scrubAddresses(JSON.stringify(report))) as Report;

export function createReporter(dsn: string, logger: string) {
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
    integrations: [Sentry.browserTracingIntegration(), Sentry.browserProfilingIntegration()],
    beforeSend: scrubbed,
    beforeSendSpan: scrubbed,
    beforeSendLog: scrubbed,
  });
  return (message: string, level: 'warning' | 'error') => {
    Sentry.captureEvent({ message, level, logger });
  };
}
