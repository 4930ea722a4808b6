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

/** How a screen opens pages and business documents. */
export interface PageOpeners {
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
}

/** A report has an address of its own; the view that it was opened from stays the current one. */
let lastView: KbView = 'overview';

/** The address as a path with its query, wherever it stands. */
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

/** Follows the address. */
export function useKbRoute(): KbRoute {
  const address = useSyncExternalStore(subscribeRoute, currentBrowserRoute);
  return useMemo(() => routeFrom(address), [address]);
}

/**
 * Opens a view, with the page, document or search that it shall show. Without `how` the way back leads out of the
 * knowledge base, past the views that were turned through, but always out of a search. On phones, where no sidebar
 * lists them, it leads from each to the one before.
 */
export function openKb(
  { view, ...texts }: Partial<KbRoute> & { view: KbView },
  how?: 'push' | 'replace',
): void {
  const entersOrLeavesSearch = (getKbRoute().view === 'search') !== (view === 'search');
  const turnsPages = getScreenInfo(window.innerWidth, window.innerHeight).isMobileWeb;
  const replace = how ? how === 'replace' : !entersOrLeavesSearch && !turnsPages;
  navigation.navigate(knowledgeBaseUrlForView(view, texts), { replace });
}
