import * as Sentry from '@sentry/react';
import { CRASH_REPORT_OPTIONS } from '@/platform/crash-report-options';

export function createReporter(dsn: string, logger: string) {
  Sentry.init({
    dsn,
    ...CRASH_REPORT_OPTIONS,
    integrations: [
      Sentry.browserTracingIntegration(),
      Sentry.browserProfilingIntegration(),
      // Pressed elements are not recorded, as their labels contain the user's texts.
      Sentry.breadcrumbsIntegration({ dom: false }),
    ],
  });
  return (message: string, level: 'warning' | 'error') => {
    Sentry.captureEvent({ message, level, logger });
  };
}
