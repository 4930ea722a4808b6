/**
 * Whether a response is an HTML page. Login pages of hotel networks and company filters answer any request
 * with one and status 200; the service itself only sends data and files.
 */
export const isWebPage = (type: string | null): boolean => /^text\/html/i.test(type ?? '');

/**
 * Whether an HTML page arrived instead of a file. Files that may be HTML themselves, or whose type is
 * unknown, are accepted.
 */
export const isPageInsteadOf = (expected: string | null | undefined, { headers }: Response): boolean =>
  Boolean(expected) && !isWebPage(expected ?? '') && isWebPage(headers.get('content-type'));
