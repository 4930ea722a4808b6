import { encodeText } from '@/platform/encode-text';
import { NAVIGATION_ROUTES as PATHS } from '@/routing/paths';
import { withoutQuery } from '@/routing/web-path';

/** Converts between addresses and views. The address is the only source for the open view and page. */

export const VIEW_STATES = ['overview', 'wiki', 'files', 'deliverables', 'builds', 'search'] as const;
export type KbView = (typeof VIEW_STATES)[number];

export interface KbRoute {
  view: KbView;
  /** The open page, in "wiki". */
  pagePath: string | null;
  /** The open business document, in "deliverables". */
  deliverableSlug: string | null;
  /** The search text, in "search". */
  searchQuery: string | null;
}

const KB_VIEW_PATHS: Record<KbView, string> = {
  overview: PATHS.KNOWLEDGE_BASE,
  wiki: PATHS.KNOWLEDGE_BASE_WIKI,
  files: PATHS.KNOWLEDGE_BASE_FILES,
  deliverables: PATHS.KNOWLEDGE_BASE_DELIVERABLES,
  builds: PATHS.KNOWLEDGE_BASE_BUILDS,
  search: PATHS.KNOWLEDGE_BASE_SEARCH,
};
export const FILES_MANAGEMENT_ROUTE = KB_VIEW_PATHS.files;

const KB_PAGE_PATH_PARAM = 'path';
const KB_DELIVERABLE_SLUG_PARAM = 'slug';
const KB_SEARCH_QUERY_PARAM = 'q';
/** Each view's query parameter and the field that it fills. */
const VIEW_PARAMS: Partial<Record<KbView, readonly [key: string, field: Exclude<keyof KbRoute, 'view'>]>> = {
  wiki: [KB_PAGE_PATH_PARAM, 'pagePath'],
  deliverables: [KB_DELIVERABLE_SLUG_PARAM, 'deliverableSlug'],
  search: [KB_SEARCH_QUERY_PARAM, 'searchQuery'],
};

export function knowledgeBaseUrlForView(view: KbView, route: Partial<Omit<KbRoute, 'view'>> = {}): string {
  const [key, field] = VIEW_PARAMS[view] ?? [];
  const value = (field && route[field]) ?? '';
  const text = view === 'search' ? value.trim() : value;
  return KB_VIEW_PATHS[view] + (text ? `?${key}=${encodeText(text)}` : '');
}

/** Returns null for other addresses, such as a report's. */
export function knowledgeBaseViewFromPath(path: string): KbView | null {
  const pathname = withoutQuery(path).replace(/(?<=.)\/+$/, '');
  return VIEW_STATES.find((view) => KB_VIEW_PATHS[view] === pathname) ?? null;
}

export function knowledgeBaseRouteFromLocation(path: string, query: string): KbRoute | null {
  const view = knowledgeBaseViewFromPath(path);
  if (!view) return null;
  const [key, field] = VIEW_PARAMS[view] ?? [];
  const empty = { pagePath: null, deliverableSlug: null, searchQuery: null };
  const text = key && new URLSearchParams(query).get(key);
  return { view, ...empty, ...(field && text ? { [field]: text } : {}) };
}
