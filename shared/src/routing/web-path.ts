import { serviceWebAddress } from '@/core/web-address';

/** Readers of the page's address. On the desktop the route stands in its fragment. */
const DRIVE_LETTER = /^\/[a-z]:(?=\/)/i;
const hasPage = (): boolean => typeof window !== 'undefined' && !!window.location;
export const withSlash = (path: string): string => (path.startsWith('/') ? path : `/${path}`);

const site = serviceWebAddress();
const folder = URL.canParse(site) ? new URL(site).pathname.replace(/\/$/, '') : '';
/** The folder of the web site that this page belongs to; empty at the root of its host and on the desktop. */
export const siteFolder = (): string =>
  folder && `${window.location.pathname}/`.startsWith(`${folder}/`) ? folder : '';
/** The path of the page as the web site names it: without the folder it may lie in. */
export const pathOnSite = (): string => window.location.pathname.slice(siteFolder().length) || '/';

/** Queries that a dialog or an invitation link put into the address; they survive navigation. */
export const PRESERVED_QUERY_KEYS = ['modal', 'sId'] as const;

/**
 * How many entries of the browser's history were made by what was opened in this page
 * (`design/overlay/back-navigation.ts`).
 */
export const stepsIntoPage = (): number => (window.history.state as { steps?: number } | null)?.steps ?? 0;

/** The text before the first "?" or "#". */
export const withoutQuery = (path: string): string => path.split(/[?#]/, 1)[0] ?? '';

/** The text between the first and the second "?" of a route text. */
export const queryOf = (route: string): string => route.split('?')[1] ?? '';

export function parseWebHashRoute(): string {
  if (!hasPage() || window.location.hash.length <= 1) return '';
  return withSlash(window.location.hash.slice(1)).replace(DRIVE_LETTER, '');
}

export const getRawPathFromWindow = (): string => (hasPage() ? parseWebHashRoute() || pathOnSite() : '');

export function normalizeWebRoutePath(path: string): string {
  const bare = withoutQuery(path.trim());
  return bare ? withSlash(bare) : '';
}

export const getNormalizedWebPathFromWindow = (): string => normalizeWebRoutePath(getRawPathFromWindow());

export function getCurrentWebRoutePath(): string {
  if (!hasPage()) return '';
  const route = window.location.hash.slice(1).split('?', 1)[0];
  return route ? withSlash(route) : pathOnSite();
}

export const isStandaloneSharingRoute = (): boolean =>
  ['/sharing', '/sharing-file'].includes(getCurrentWebRoutePath());

export const firstPathSegment = (path: string): string => withoutQuery(path).split('/').find(Boolean) ?? '';

/** A query value of the page: from the address's own query, else from the query inside the fragment. */
export function readPageQuery(key: string): string | null {
  if (!hasPage()) return null;
  return (
    new URLSearchParams(window.location.search).get(key) ||
    new URLSearchParams(queryOf(window.location.hash)).get(key)
  );
}

/** Adds the given entries to a route's own query where it lacks them. */
export function mergeQuery(route: string, entries: readonly (readonly [string, string])[]): string {
  const path = route.split('?', 1)[0] ?? '';
  const query = new URLSearchParams(queryOf(route));
  for (const [key, value] of entries) if (!query.has(key)) query.append(key, value);
  // Not every reader of an address takes "+" for a blank.
  const text = query.toString().replaceAll('+', '%20');
  return text ? `${path}?${text}` : path;
}

export function withPreservedQueryParams(path: string, queryText = ''): string {
  const given = new URLSearchParams(queryText);
  const entries = PRESERVED_QUERY_KEYS.flatMap((key) => {
    const value = given.get(key);
    return value ? [[key, value] as const] : [];
  });
  return entries.length ? mergeQuery(path, entries) : path;
}

/** Whether a path matches a route pattern; ":name" takes any one segment, ":name?" one or none. */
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

/** Whether the address asks for the dialog of this name. */
export const getWebModalOpenFromWindow = (name: string): boolean => readPageQuery('modal') === name;

/** The conversation that a shared address names. */
export const getSharingHashFromWindow = (): string => readPageQuery('sharing_hash') ?? '';
/** The stored file that a shared address names. */
export const getSharingFileKeyFromWindow = (): string => readPageQuery('sharing_file_key') ?? '';

/** Whether this page is the membership centre in the client's preview, which has a title and a way out of its own. */
export const getIsMobileParamFromWindow = (): boolean => readPageQuery('isMobile') === 'true';
