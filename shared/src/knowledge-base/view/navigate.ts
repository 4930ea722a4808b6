import { useMemo, useSyncExternalStore } from 'react';
import { getScreenInfo } from '@/design/theme';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { getRawPathFromWindow, queryOf } from '@/routing/web-path';
import {
  knowledgeBaseRouteFromLocation,
  knowledgeBaseUrlForView,
  type KbRoute,
  type KbView,
} from './address';

/** The functions with which a screen opens pages and business documents. */
export interface PageOpeners {
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
}

/** The view of the last address that names one: it stays visible while the next screen loads. */
let lastView: KbView = 'overview';

/** The current path with its query, whether the router uses the hash or the path. */
export function currentBrowserRoute(): string {
  const route = getRawPathFromWindow();
  return window.location.hash.length > 1 ? route : route + window.location.search;
}

function routeFrom(address: string): KbRoute {
  const route = knowledgeBaseRouteFromLocation(address, queryOf(address));
  if (route) lastView = route.view;
  return route ?? { view: lastView, pagePath: null, deliverableSlug: null, searchQuery: null };
}

const getKbRoute = (): KbRoute => routeFrom(currentBrowserRoute());

export function useKbRoute(): KbRoute {
  const address = useSyncExternalStore(subscribeRoute, currentBrowserRoute);
  return useMemo(() => routeFrom(address), [address]);
}

/**
 * Opens a view with its page, document or search. By default views replace each other in the history, so that "back" leaves
 * the knowledge base; opening or leaving a search adds an entry. On phones, which have no sidebar, every view adds an entry.
 */
export function openKb(
  { view, ...params }: Partial<KbRoute> & { view: KbView },
  history?: 'push' | 'replace',
): void {
  const entersOrLeavesSearch = (getKbRoute().view === 'search') !== (view === 'search');
  const isPhone = getScreenInfo(window.innerWidth, window.innerHeight).isMobileWeb;
  const replace = history ? history === 'replace' : !entersOrLeavesSearch && !isPhone;
  navigation.navigate(knowledgeBaseUrlForView(view, params), { replace });
}
