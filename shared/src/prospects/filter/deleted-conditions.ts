import type { ProspectTag } from '../data/tag';
import { apiFilterCriteriaToFrontend } from './criteria';
import type { ProspectAdvancedFilter } from './model';
import { UNGROUPED_SEA_FILTER_ID } from './options';

type Known = readonly { id: number }[];

/** Keeps all while `known` is empty: it is still loading, or it is a colleague's groups, which are never loaded. */
const keepExisting = (chosen: number[], known: Known): number[] =>
  known.length
    ? chosen.filter((id) => id === UNGROUPED_SEA_FILTER_ID || known.some((one) => one.id === id))
    : chosen;

/**
 * Removes deleted tags and groups from the conditions, where they would hide companies without a visible reason. Not for
 * filtering a list by a saved filter: without its only condition, batch actions would affect every company.
 */
export function removeDeletedConditions(
  filter: ProspectAdvancedFilter,
  tags: Known,
  groups: Known = [],
): ProspectAdvancedFilter {
  const tagIds = keepExisting(filter.tagIds, tags);
  const seaGroupIds = keepExisting(filter.seaGroupIds, groups);
  const isUnchanged = tagIds.length + seaGroupIds.length === filter.tagIds.length + filter.seaGroupIds.length;
  return isUnchanged ? filter : { ...filter, tagIds, seaGroupIds };
}

/** Whether a saved filter matches nothing because all tags or groups of a condition were deleted. */
export function hasDeletedCondition({ filter_criteria }: ProspectTag, tags: Known, groups: Known): boolean {
  const saved = apiFilterCriteriaToFrontend(filter_criteria);
  const existing = removeDeletedConditions(saved, tags, groups);
  return (['tagIds', 'seaGroupIds'] as const).some(
    (field) => saved[field].length > 0 && !existing[field].length,
  );
}
