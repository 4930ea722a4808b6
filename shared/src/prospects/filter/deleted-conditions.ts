import type { ProspectTag } from '../data/tag';
import { apiFilterCriteriaToFrontend } from './criteria';
import type { ProspectAdvancedFilter } from './model';
import { UNGROUPED_SEA_FILTER_ID } from './options';

type Known = readonly { id: number }[];

const keepExisting = (chosen: number[], known: Known | undefined): number[] =>
  known
    ? chosen.filter((id) => id === UNGROUPED_SEA_FILTER_ID || known.some((one) => one.id === id))
    : chosen;

/**
 * Removes deleted tags and groups from conditions that the user chooses or edits. The filter dialog does not show them, so
 * the user could neither see why companies are hidden nor change it. Do not use it to apply a saved filter: without its only
 * condition, the filter would match every company, and so would batch actions.
 * @param tags undefined while they are loading
 * @param groups empty while they are unknown: while they are loading, and for a colleague's companies
 */
export function removeDeletedTagsAndGroups(
  filter: ProspectAdvancedFilter,
  tags: Known | undefined,
  groups: Known = [],
): ProspectAdvancedFilter {
  const tagIds = keepExisting(filter.tagIds, tags);
  const seaGroupIds = keepExisting(filter.seaGroupIds, groups.length ? groups : undefined);
  const isUnchanged = tagIds.length + seaGroupIds.length === filter.tagIds.length + filter.seaGroupIds.length;
  return isUnchanged ? filter : { ...filter, tagIds, seaGroupIds };
}

/** Whether a saved filter matches no company, because a condition names only deleted tags or only deleted groups. */
export function requiresDeletedTagOrGroup(
  { filter_criteria }: ProspectTag,
  tags: Known,
  groups: Known,
): boolean {
  const saved = apiFilterCriteriaToFrontend(filter_criteria);
  const existing = removeDeletedTagsAndGroups(saved, tags, groups);
  return (['tagIds', 'seaGroupIds'] as const).some(
    (field) => saved[field].length > 0 && !existing[field].length,
  );
}
