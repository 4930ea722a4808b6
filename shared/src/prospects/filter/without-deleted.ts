import type { ProspectTag } from '../data/tag';
import { apiFilterCriteriaToFrontend } from './criteria';
import { UNGROUPED_SEA_FILTER_ID, type ProspectAdvancedFilter } from './model';

type Known = readonly { id: number }[];

/** An empty list of what is known has not been read yet, or belongs to another member. */
const thoseLeft = (chosen: number[], known: Known): number[] =>
  known.length
    ? chosen.filter((id) => id === UNGROUPED_SEA_FILTER_ID || known.some((one) => one.id === id))
    : chosen;

/**
 * Drops conditions about deleted tags and groups: nothing on the screen would tell why no company is found. Not for saved
 * filters: one that has lost its only condition would show, and hand to batches, every company.
 */
export function withoutDeleted(
  filter: ProspectAdvancedFilter,
  tags: Known,
  groups: Known = [],
): ProspectAdvancedFilter {
  const tagIds = thoseLeft(filter.tagIds, tags);
  const seaGroupIds = thoseLeft(filter.seaGroupIds, groups);
  const isWhole = tagIds.length + seaGroupIds.length === filter.tagIds.length + filter.seaGroupIds.length;
  return isWhole ? filter : { ...filter, tagIds, seaGroupIds };
}

/** A saved filter that finds no company because all tags or groups of a condition were deleted. */
export function hasLostCondition({ filter_criteria }: ProspectTag, tags: Known, groups: Known): boolean {
  const saved = apiFilterCriteriaToFrontend(filter_criteria);
  const left = withoutDeleted(saved, tags, groups);
  return (['tagIds', 'seaGroupIds'] as const).some((field) => saved[field].length > 0 && !left[field].length);
}
