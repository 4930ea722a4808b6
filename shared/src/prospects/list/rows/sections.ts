import type { Expanded } from './entries';

/** State of the list's sections. New companies, filters and orders also change it. */
interface Sections {
  listKey: string;
  filterKey: string;
  roundKey: string;
  /** Identifies the related companies that were expanded because there are no others. */
  autoExpandedFor: string;
  expanded: Expanded;
  /** The visible page of the earlier rounds. */
  pastPage: number;
}

interface ListSummary {
  /** Identifies search, filter and order. */
  listKey: string;
  /** Identifies search and filter. */
  filterKey: string;
  roundKey: string;
  pastPages: number;
  relatedCount: number;
  mainCount: number;
}

export const initialSections = ({ listKey, filterKey, roundKey }: ListSummary): Sections => ({
  listKey,
  filterKey,
  roundKey,
  autoExpandedFor: '',
  expanded: { current: true, past: true, reference: false },
  pastPage: 1,
});

/** Updates the sections after the list changed; returns the same object if nothing changes. */
export function updateSections(previous: Sections, list: ListSummary): Sections {
  const { listKey, filterKey, roundKey } = list;
  let next = previous;
  if (previous.listKey !== listKey) next = { ...next, listKey, pastPage: 1 };
  if (previous.filterKey !== filterKey)
    next = { ...next, filterKey, expanded: { ...next.expanded, reference: false } };
  if (previous.roundKey !== roundKey)
    next = { ...next, roundKey, expanded: { ...next.expanded, current: true, past: true } };
  const onlyRelated = list.relatedCount && !list.mainCount ? `${filterKey}|${list.relatedCount}` : '';
  if (onlyRelated && next.autoExpandedFor !== onlyRelated)
    next = { ...next, autoExpandedFor: onlyRelated, expanded: { ...next.expanded, reference: true } };
  return next.pastPage > list.pastPages ? { ...next, pastPage: list.pastPages } : next;
}
