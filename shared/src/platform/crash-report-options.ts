import { scrubAddresses } from './scrub-address';

/** Texts in the reporter's description of an element, such as `button[aria-label="…"]`, within JSON. */
const ELEMENT_TEXT = /\[(?:aria-label|alt|title|name)=\\"(?:(?!\\"\][[ "]).)*\\"\]/g;

/**
 * Removes codes and tokens from all addresses in a report, including breadcrumbs, and the texts of elements, which can
 * be file names and questions.
 */
const scrubbed = <Report>(report: Report): Report =>
  JSON.parse(scrubAddresses(JSON.stringify(report).replace(ELEMENT_TEXT, ''))) as Report;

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
