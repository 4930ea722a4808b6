/** The host of an address typed by the user; '' when there is none. */
export const hostOf = (url: string): string =>
  url
    .trim()
    .toLowerCase()
    .replace(/^[a-z][a-z\d+.-]*:\/\//, '')
    .replace(/[/?#].*$/, '')
    .replace(/^.*@/, '')
    .replace(/:.*$/, '')
    .replace(/\.+$/, '');

/** Addresses with the same key belong to the same site. */
export const siteKey = (url: string): string => hostOf(url).replace(/^www\./, '');

export const withScheme = (url: string): string =>
  /^https?:\/\//i.test(url.trim()) ? url.trim() : `https://${url.trim()}`;
