import type { ProspectTag } from '../data/tag';
import { apiFilterCriteriaToFrontend } from '../filter/criteria';
import {
  EMPTY_PROSPECT_ADVANCED_FILTER,
  UNGROUPED_SEA_FILTER_ID,
  type ProspectAdvancedFilter,
} from '../filter/model';
import { isQuickFilterTag } from '../rules/tags';

/** What narrows the page's list besides groups and search: a tag or saved filter, and the conditions in force. */
export interface Choice {
  tagId: number | null;
  filter: ProspectAdvancedFilter;
}
export const NO_CHOICE: Choice = { tagId: null, filter: EMPTY_PROSPECT_ADVANCED_FILTER };

type Tags = readonly ProspectTag[];
export const chosenTag = (tags: Tags, { tagId }: Choice): ProspectTag | undefined =>
  tagId === null ? undefined : tags.find(({ id }) => id === tagId);

const savedFilter = (tag: ProspectTag | undefined): ProspectAdvancedFilter | undefined =>
  tag && isQuickFilterTag(tag) ? apiFilterCriteriaToFrontend(tag.filter_criteria) : undefined;

type Known = readonly { id: number }[];
/** While none is known, they are not there yet or belong to somebody else. */
const thoseLeft = (chosen: number[], known: Known, besides?: number): number[] =>
  known.length > 0 ? chosen.filter((id) => id === besides || known.some((one) => one.id === id)) : chosen;

const isSame = (one: ProspectAdvancedFilter, other: ProspectAdvancedFilter): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

/**
 * A saved filter applies as it is by now: it may have been edited since it was chosen. Conditions of one's own about deleted
 * tags and groups go: nobody could see why the list is empty.
 */
export function followTags(now: Choice, tags: Tags, groups: Known): Choice {
  const { filter } = now;
  const saved = savedFilter(chosenTag(tags, now));
  if (saved) return isSame(saved, filter) ? now : { ...now, filter: saved };
  const tagIds = thoseLeft(filter.tagIds, tags);
  const seaGroupIds = thoseLeft(filter.seaGroupIds, groups, UNGROUPED_SEA_FILTER_ID);
  const isWhole = tagIds.length + seaGroupIds.length === filter.tagIds.length + filter.seaGroupIds.length;
  return isWhole ? now : { ...now, filter: { ...filter, tagIds, seaGroupIds } };
}

/** The tag that is chosen already counts as none. */
export function chooseTag(now: Choice, tagId: number | null, tags: Tags): Choice {
  if (tagId === null || tagId === now.tagId) return NO_CHOICE;
  return { tagId, filter: savedFilter(chosenTag(tags, { ...now, tagId })) ?? NO_CHOICE.filter };
}

/** A saved filter is left as soon as other conditions are in force than it has. */
export function changeFilter(now: Choice, filter: ProspectAdvancedFilter, tags: Tags): Choice {
  const saved = savedFilter(chosenTag(tags, now));
  const isLeft = saved && !isSame(saved, filter);
  return { tagId: isLeft ? null : now.tagId, filter };
}
