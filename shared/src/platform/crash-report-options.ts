import { scrubAddresses } from './scrub-address';

/** Addresses may carry codes and tokens: every text of a report, breadcrumbs too, loses them before it leaves. */
const scrubbed = <Report>(report: Report): Report =>
  JSON.parse(scrubAddresses(JSON.stringify(report))) as Report;

/** What the host and the page report alike: a tenth of the traces, and nothing about the person. */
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
