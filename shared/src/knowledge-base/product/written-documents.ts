import type { KbOverview } from '../api/records';

/** How many of the business documents are there. */
export const writtenDocuments = (overview: KbOverview | null | undefined): number =>
  overview?.deliverables?.filter(({ exists }) => exists !== false).length ?? 0;
