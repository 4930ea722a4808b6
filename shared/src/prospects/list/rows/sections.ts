import type { Expanded } from './entries';

/** Which parts of the list are unfolded. New companies and another query change that by themselves. */
export interface Sections {
  filterKey: string;
  roundKey: string;
  /** The related companies that were unfolded because there are no others. */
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

export const firstSections = ({ filterKey, roundKey }: SectionsNow): Sections => ({
  filterKey,
  roundKey,
  openedFor: '',
  expanded: { current: true, past: true, reference: false },
  pastPage: 1,
});

/** The same record as long as nothing has to change. */
export function followCompanies(known: Sections, now: SectionsNow): Sections {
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
