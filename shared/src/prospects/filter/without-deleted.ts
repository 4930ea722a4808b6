import { UNGROUPED_SEA_FILTER_ID, type ProspectAdvancedFilter } from './model';

type Known = readonly { id: number }[];

/** An empty list of what is known has not been read yet, or belongs to another member. */
const thoseLeft = (chosen: number[], known: Known): number[] =>
  known.length
    ? chosen.filter((id) => id === UNGROUPED_SEA_FILTER_ID || known.some((one) => one.id === id))
    : chosen;

/** Drops conditions about deleted tags and groups: nothing on the screen would tell why no company is found. */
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
