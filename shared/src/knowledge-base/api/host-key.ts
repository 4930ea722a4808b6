/** The host that identifies a web site, without scheme, "www.", port and path. */
export const siteHostKey = (address: string | null | undefined): string =>
  (address ?? '')
    .trim()
    .toLowerCase()
    .replace(/^[a-z][a-z\d+.-]*:\/\//, '')
    .replace(/[/?#].*$/s, '')
    .replace(/^.*@/s, '')
    .replace(/:.*$/s, '')
    .replace(/^www\./, '')
    .replace(/\.+$/, '');

/** Whether two addresses have the same host key. */
export const sameSiteLoose = (one: string | null | undefined, other: string | null | undefined): boolean =>
  siteHostKey(one) !== '' && siteHostKey(one) === siteHostKey(other);
