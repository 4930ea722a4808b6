import type { ProspectTag } from '../data/tag';

/** The position of a new tag after all existing ones. */
export const nextSortOrder = (tags: readonly ProspectTag[]): number =>
  1 + Math.max(0, ...tags.map(({ sort_order }) => sort_order ?? 0));
