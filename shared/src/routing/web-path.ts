import { serviceWebAddress } from '@/core/web-address';

/** Functions that read the page's address. On the desktop the route is in the fragment. */

/** Begins routes such as "/C:/chat", from a page opened as a Windows file. The client itself is never opened that way. */
export const DRIVE_LETTER = /^\/[a-z]:(?=\/)/i;
const hasPage = (): boolean => typeof window !== 'undefined' && !!window.location;
export const withSlash = (path: string): string => (path.startsWith('/') ? path : `/${path}`);

const site = serviceWebAddress();
const folder = URL.canParse(site) ? new URL(site).pathname.replace(/\/$/, '') : '';
/** Returns the folder in which the web site is deployed; empty at the host's root and on the desktop. */
export const siteFolder = (): string =>
  folder && `${window.location.pathname}/`.startsWith(`${folder}/`) ? folder : '';
/** Returns the page's path without the site's folder. */
export const pathOnSite = (): string => window.location.pathname.slice(siteFolder().length) || '/';

/** Query parameters of dialogs and invitation links; they are kept during navigation. */
const PRESERVED_QUERY_KEYS = ['modal', 'sId'] as const;
export const preservedQuery = (valueOf: (key: string) => string | null): (readonly [string, string])[] =>
  PRESERVED_QUERY_KEYS.flatMap((key) => {
    const value = valueOf(key);
    return value ? [[key, value] as const] : [];
  });

/**
 * Returns how many entries of the browser's history, up to the current one, belong to views opened on this page, such as
 * dialogs (`design/overlay/back-navigation.ts`).
 */
export const countOverlayEntries = (): number =>
  (window.history.state as { steps?: number } | null)?.steps ?? 0;

/** The text before the first "?" or "#". */
export const withoutQuery = (path: string): string => path.split(/[?#]/, 1)[0] ?? '';

/** Returns a route's query without its "?"; a second "?" ends it. */
export const queryOf = (route: string): string => route.split('?')[1] ?? '';

/** Returns the route in the address's fragment, with its query; empty if there is none. */
export function parseWebHashRoute(): string {
  if (!hasPage() || window.location.hash.length <= 1) return '';
  return withSlash(window.location.hash.slice(1)).replace(DRIVE_LETTER, '');
}

/** Returns the current route: from the fragment, with its query, else the page's path, without. */
export const getRawPathFromWindow = (): string => (hasPage() ? parseWebHashRoute() || pathOnSite() : '');

export function normalizeWebRoutePath(path: string): string {
  const bare = withoutQuery(path.trim());
  return bare ? withSlash(bare) : '';
}

/** Returns the current route without its query. */
export const getNormalizedWebPathFromWindow = (): string => normalizeWebRoutePath(getRawPathFromWindow());

/** Whether the page shows a shared chat or file, which can be read without signing in. */
export const isStandaloneSharingRoute = (): boolean =>
  ['/sharing', '/sharing-file'].includes(getNormalizedWebPathFromWindow());

export const firstPathSegment = (path: string): string => withoutQuery(path).split('/').find(Boolean) ?? '';

/** Returns a query parameter of the address, or of the query inside its fragment. */
export function readPageQuery(key: string): string | null {
  if (!hasPage()) return null;
  return (
    new URLSearchParams(window.location.search).get(key) ||
    new URLSearchParams(queryOf(window.location.hash)).get(key)
  );
}

/** Adds parameters to a route's query unless they exist. */
export function mergeQuery(route: string, entries: readonly (readonly [string, string])[]): string {
  const path = route.split('?', 1)[0] ?? '';
  const query = new URLSearchParams(queryOf(route));
  for (const [key, value] of entries) if (!query.has(key)) query.append(key, value);
  // Spaces stay "%20", as `encodeText` writes them.
  const text = query.toString().replaceAll('+', '%20');
  return text ? `${path}?${text}` : path;
}

export function withPreservedQueryParams(path: string, queryText = ''): string {
  const parameters = new URLSearchParams(queryText);
  const entries = preservedQuery((key) => parameters.get(key));
  return entries.length ? mergeQuery(path, entries) : path;
}

/** Whether a path matches a route pattern; ":name" matches one segment, ":name?" one or none. */
export function routePathMatches(pattern: string, path: string): boolean {
  const segments = path.split('/').filter(Boolean);
  let position = 0;
  for (const part of pattern.split('/').filter(Boolean)) {
    if (part.startsWith(':')) {
      if (position < segments.length) position += 1;
      else if (!part.endsWith('?')) return false;
    } else if (part === segments[position]) position += 1;
    else return false;
  }
  return position === segments.length;
}

/** Whether the address requests this dialog. */
export const getWebModalOpenFromWindow = (name: string): boolean => readPageQuery('modal') === name;

/** Returns the key of the shared chat from its address. */
export const getSharingHashFromWindow = (): string => readPageQuery('sharing_hash') ?? '';
/** Returns the key of the shared file from its address. */
export const getSharingFileKeyFromWindow = (): string => readPageQuery('sharing_file_key') ?? '';

/** Whether the client shows this web page in a frame that already has a title and a close button. */
export const getIsMobileParamFromWindow = (): boolean => readPageQuery('isMobile') === 'true';
