import { isMissingId } from '@/core/ownership';
import type { ProspectTag } from '../data/tag';
import { apiFilterCriteriaToFrontend } from '../filter/criteria';
import {
  EMPTY_PROSPECT_ADVANCED_FILTER,
  isSameProspectAdvancedFilter,
  type ProspectAdvancedFilter,
} from '../filter/model';
import { removeDeletedTagsAndGroups } from '../filter/deleted-conditions';
import { isQuickFilterTag } from '../rules/tags';

/** Tag or saved filter of the page's list, and its current conditions. Groups and search are separate. */
export interface TagFilter {
  tagId: number | null;
  filter: ProspectAdvancedFilter;
}
export const NO_TAG_FILTER: TagFilter = { tagId: null, filter: EMPTY_PROSPECT_ADVANCED_FILTER };

type Tags = readonly ProspectTag[];
export const chosenTag = (tags: Tags, { tagId }: TagFilter): ProspectTag | undefined =>
  tagId === null ? undefined : tags.find(({ id }) => id === tagId);

/**
 * Adds the system tags that the filter uses: a colleague's list offers only the colleague's own tags, but the colleague's saved
 * filters can use others.
 */
export function withUsedSystemTags(tags: Tags, allTags: Tags, { tagIds }: ProspectAdvancedFilter): Tags {
  const used = allTags.filter(
    (tag) => isMissingId(tag.user_id) && tagIds.includes(tag.id) && !tags.includes(tag),
  );
  return used.length ? [...tags, ...used] : tags;
}

type Known = readonly { id: number }[];
const savedFilter = (tag: ProspectTag | undefined): ProspectAdvancedFilter | undefined =>
  tag && isQuickFilterTag(tag) ? apiFilterCriteriaToFrontend(tag.filter_criteria) : undefined;

/** Applies changes to tags and groups: edited saved filters, and deletions. */
export function syncWithTags(current: TagFilter, tags: Tags, groups: Known): TagFilter {
  const tag = chosenTag(tags, current);
  // The tag was deleted or belongs to another member; its conditions stay.
  if (current.tagId !== null && !tag) return { ...current, tagId: null };
  const saved = savedFilter(tag);
  if (saved)
    return isSameProspectAdvancedFilter(saved, current.filter) ? current : { ...current, filter: saved };
  const filter = removeDeletedTagsAndGroups(current.filter, tags, groups);
  return filter === current.filter ? current : { ...current, filter };
}

/** Selecting the active tag again clears it. */
export function chooseTag(current: TagFilter, tagId: number | null, tags: Tags): TagFilter {
  if (tagId === null || tagId === current.tagId) return NO_TAG_FILTER;
  const saved = savedFilter(chosenTag(tags, { ...current, tagId }));
  return { tagId, filter: saved ?? NO_TAG_FILTER.filter };
}

/** Deselects the saved filter when the conditions differ from it. */
export function changeFilter(current: TagFilter, filter: ProspectAdvancedFilter, tags: Tags): TagFilter {
  const saved = savedFilter(chosenTag(tags, current));
  const differsFromSaved = saved && !isSameProspectAdvancedFilter(saved, filter);
  return { tagId: differsFromSaved ? null : current.tagId, filter };
}
