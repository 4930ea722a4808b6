/**
 * Whether a page to look at came. Login pages of hotels and filters of companies answer every request with one, as if all had
 * gone well; the service itself sends data and files.
 */
export const isWebPage = (type: string | null): boolean => /^text\/html/i.test(type ?? '');

/** The same for a stored file, which may itself be a page: so may one of which nobody knows the type. */
export const isPageInsteadOf = (expected: string | null | undefined, { headers }: Response): boolean =>
  Boolean(expected) && !isWebPage(expected ?? '') && isWebPage(headers.get('content-type'));
