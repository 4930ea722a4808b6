import { scrubAddresses } from './scrub-address';

/** Removes codes and tokens from all addresses in a report, including breadcrumbs. */
const scrubbed = <Report>(report: Report): Report =>
  JSON.parse(scrubAddresses(JSON.stringify(report))) as Report;

/** Shared options of host and page: 10 % of the traces, no personal data. */
export const CRASH_REPORT_OPTIONS = {
  dataCollection: {
    userInfo: false,
    cookies: false,
    httpHeaders: false,
    httpBodies: [],
    urlQueryParams: false,
  },
  tracesSampleRate: 0.1,
  profileSessionSampleRate: 0.1,
  profileLifecycle: 'trace' as const,
  beforeSend: scrubbed,
  beforeSendSpan: scrubbed,
  beforeSendLog: scrubbed,
};
