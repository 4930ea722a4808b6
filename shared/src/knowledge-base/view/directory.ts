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
 * Without a knowledge base only its overview and the files can be shown. Call it once the answer is known: while the
 * session or the first overview is on its way, the address stays as it is.
 */
export function setKnowledgeBaseCreated(store: StoreApi<KnowledgeBaseState>, created: boolean): void {
  store.setState({ created });
  const view = knowledgeBaseRouteFromLocation(currentBrowserRoute(), '')?.view;
  if (!created && view && view !== 'overview' && view !== 'files') openKb({ view: 'overview' }, 'replace');
}
