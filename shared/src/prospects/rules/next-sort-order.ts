import type { ProspectTag } from '../data/tag';

/** Puts a new tag after all of these. */
export const nextSortOrder = (tags: readonly ProspectTag[]): number =>
  1 + Math.max(0, ...tags.map(({ sort_order }) => sort_order ?? 0));
