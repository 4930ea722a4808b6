/** The host of an address as the user may type it; '' where there is none. */
export const hostOf = (url: string): string =>
  url
    .trim()
    .toLowerCase()
    .replace(/^[a-z][a-z\d+.-]*:\/\//, '')
    .replace(/[/?#].*$/, '')
    .replace(/^.*@/, '')
    .replace(/:.*$/, '')
    .replace(/\.+$/, '');

/** Two addresses with the same key are the same site. */
export const siteKey = (url: string): string => hostOf(url).replace(/^www\./, '');

export const withScheme = (url: string): string =>
  /^https?:\/\//i.test(url.trim()) ? url.trim() : `https://${url.trim()}`;
