import type { StoreApi } from 'zustand';
import type { KbNavEntry } from '../api/records';
import { useKnowledgeBaseContext, type KnowledgeBaseState } from '../store';
import { knowledgeBaseRouteFromLocation } from './address';
import { currentBrowserRoute, openKb } from './navigate';

export const useKnowledgeBaseNav = () => useKnowledgeBaseContext(({ nav }) => nav);
export const useKnowledgeBaseCreated = () => useKnowledgeBaseContext(({ created }) => created);

export const setKnowledgeBaseNav = (
  store: StoreApi<KnowledgeBaseState>,
  nav: readonly KbNavEntry[] | null | undefined,
): void => store.setState({ nav: Array.isArray(nav) ? nav : [] });

/**
 * Stores whether the user has a knowledge base. If not, views other than overview and files redirect to the overview.
 * Call it only after the first overview has loaded, since a redirect loses the address.
 */
export function setKnowledgeBaseCreated(store: StoreApi<KnowledgeBaseState>, created: boolean): void {
  store.setState({ created });
  const view = knowledgeBaseRouteFromLocation(currentBrowserRoute(), '')?.view;
  if (!created && view && view !== 'overview' && view !== 'files') openKb({ view: 'overview' }, 'replace');
}
