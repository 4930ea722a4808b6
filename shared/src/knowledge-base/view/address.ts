import { NAVIGATION_ROUTES as PATHS } from '@/routing/paths';
import { withoutQuery } from '@/routing/web-path';

/** What an address of the knowledge base names. The address is the only place where this stands. */

export const VIEW_STATES = ['overview', 'wiki', 'files', 'deliverables', 'builds', 'search'] as const;
export type KbView = (typeof VIEW_STATES)[number];

export interface KbRoute {
  view: KbView;
  /** The page that is read, in "wiki". */
  pagePath: string | null;
  /** The business document that is read, in "deliverables". */
  deliverableSlug: string | null;
  /** What is looked for, in "search". */
  searchQuery: string | null;
}

export const KB_VIEW_PATHS: Record<KbView, string> = {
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
/** The query that carries a view's text, and the field that it fills. */
const TEXTS: Partial<Record<KbView, readonly [key: string, field: Exclude<keyof KbRoute, 'view'>]>> = {
  wiki: [KB_PAGE_PATH_PARAM, 'pagePath'],
  deliverables: [KB_DELIVERABLE_SLUG_PARAM, 'deliverableSlug'],
  search: [KB_SEARCH_QUERY_PARAM, 'searchQuery'],
};

export function knowledgeBaseUrlForView(view: KbView, route: Partial<Omit<KbRoute, 'view'>> = {}): string {
  const [key, field] = TEXTS[view] ?? [];
  const given = (field && route[field]) ?? '';
  const text = view === 'search' ? given.trim() : given;
  return KB_VIEW_PATHS[view] + (text ? `?${key}=${encodeURIComponent(text)}` : '');
}

/** Nothing for an address that is no view, such as a report's. */
export function knowledgeBaseViewFromPath(path: string): KbView | null {
  const bare = withoutQuery(path).replace(/(?<=.)\/+$/, '');
  return VIEW_STATES.find((view) => KB_VIEW_PATHS[view] === bare) ?? null;
}

export function knowledgeBaseRouteFromLocation(path: string, query: string): KbRoute | null {
  const view = knowledgeBaseViewFromPath(path);
  if (!view) return null;
  const [key, field] = TEXTS[view] ?? [];
  const nothing = { pagePath: null, deliverableSlug: null, searchQuery: null };
  const text = key && new URLSearchParams(query).get(key);
  return { view, ...nothing, ...(field && text ? { [field]: text } : {}) };
}
