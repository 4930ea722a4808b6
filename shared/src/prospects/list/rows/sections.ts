import type { Expanded } from './entries';

/** State of the list's sections. New companies and new filters also change it. */
export interface Sections {
  filterKey: string;
  roundKey: string;
  /** Identifies the related companies that were expanded because there are no others. */
  openedFor: string;
  expanded: Expanded;
  pastPage: number;
}

interface SectionsNow {
  filterKey: string;
  roundKey: string;
  pastPages: number;
  relatedCount: number;
  mainCount: number;
}

export const initialSections = ({ filterKey, roundKey }: SectionsNow): Sections => ({
  filterKey,
  roundKey,
  openedFor: '',
  expanded: { current: true, past: true, reference: false },
  pastPage: 1,
});

/** Updates the sections after the list changed; returns the same object if nothing changes. */
export function updateSections(known: Sections, now: SectionsNow): Sections {
  const { filterKey, roundKey } = now;
  let next = known;
  if (known.filterKey !== filterKey)
    next = { ...next, filterKey, pastPage: 1, expanded: { ...next.expanded, reference: false } };
  if (known.roundKey !== roundKey)
    next = { ...next, roundKey, expanded: { ...next.expanded, current: true, past: true } };
  const onlyRelated = now.relatedCount && !now.mainCount ? `${filterKey}|${now.relatedCount}` : '';
  if (onlyRelated && next.openedFor !== onlyRelated)
    next = { ...next, openedFor: onlyRelated, expanded: { ...next.expanded, reference: true } };
  return next.pastPage > now.pastPages ? { ...next, pastPage: now.pastPages } : next;
}
