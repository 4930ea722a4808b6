import type { ProspectTag } from '../data/tag';
import { apiFilterCriteriaToFrontend } from '../filter/criteria';
import { EMPTY_PROSPECT_ADVANCED_FILTER, type ProspectAdvancedFilter } from '../filter/model';
import { withoutDeleted } from '../filter/without-deleted';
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

type Known = readonly { id: number }[];
const savedFilter = (tag: ProspectTag | undefined): ProspectAdvancedFilter | undefined =>
  tag && isQuickFilterTag(tag) ? apiFilterCriteriaToFrontend(tag.filter_criteria) : undefined;

const isSame = (one: ProspectAdvancedFilter, other: ProspectAdvancedFilter): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

/** A saved filter applies as it is by now: it may have been edited since it was chosen. */
export function followTags(now: Choice, tags: Tags, groups: Known): Choice {
  const saved = savedFilter(chosenTag(tags, now));
  if (saved) return isSame(saved, now.filter) ? now : { ...now, filter: saved };
  const filter = withoutDeleted(now.filter, tags, groups);
  return filter === now.filter ? now : { ...now, filter };
}

/** The tag that is chosen already counts as none. */
export function chooseTag(now: Choice, tagId: number | null, tags: Tags): Choice {
  if (tagId === null || tagId === now.tagId) return NO_CHOICE;
  const saved = savedFilter(chosenTag(tags, { ...now, tagId }));
  return { tagId, filter: saved ?? NO_CHOICE.filter };
}

/** A saved filter is left as soon as other conditions are in force than it has. */
export function changeFilter(now: Choice, filter: ProspectAdvancedFilter, tags: Tags): Choice {
  const saved = savedFilter(chosenTag(tags, now));
  const isLeft = saved && !isSame(saved, filter);
  return { tagId: isLeft ? null : now.tagId, filter };
}
