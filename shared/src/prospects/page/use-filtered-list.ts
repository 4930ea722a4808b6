import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { applyProspectAdvancedFilter } from '../filter/apply';
import { isUnreadable } from '../filter/criteria';
import type { ProspectAdvancedFilter } from '../filter/model';
import { applyProspectTextSearch, prepareTextSearch } from '../filter/search';
import { countByTag } from '../filter/tag-bar/count-by-tag';
import { useAreTagsKnown } from '../grouping/use-all-tags';
import { filterCompaniesByTagId, isQuickFilterTag } from '../rules/tags';
import { companiesById } from '../store/company-lists';
import { useCustomerContext } from '../store/store';
import {
  changeFilter,
  chooseTag,
  chosenTag,
  syncWithTags,
  withUsedSystemTags,
  NO_TAG_FILTER,
  type TagFilter,
} from './tag-filter';

type Companies = readonly ProspectCompany[];
interface Sources {
  /** All companies of the page. */
  companies: Companies;
  /** The companies of the selected group, once loaded. */
  groupCompanies: Companies | undefined;
  /** The tags of the companies' owner. */
  tags: readonly ProspectTag[];
  allTags: readonly ProspectTag[];
  seaGroups: readonly { id: number }[];
  /** Filters to restore. */
  restored: { choice: TagFilter; search: string } | undefined;
}

/** Replaces a group's companies with their current records in the main list, which is updated first. */
function withCurrentRecords(groupCompanies: Companies, companies: Companies): Companies {
  const currentById = companiesById(companies);
  return groupCompanies
    .map((company) => currentById.get(company.id) ?? company)
    .filter(({ is_deleted }) => !is_deleted);
}

/** Filters the page's list by tag or saved filter, conditions and search. */
export function useFilteredList(sources: Sources) {
  const { companies, groupCompanies, tags, allTags, seaGroups, restored } = sources;
  const [choice, setChoice] = useState(restored?.choice ?? NO_TAG_FILTER);
  const [search, setSearch] = useState(restored?.search ?? '');
  const appliedSearch = useDeferredValue(search);
  const isLoaded = useCustomerContext(
    ({ companiesComplete, companiesFailed, companies: read }) =>
      companiesComplete || (companiesFailed && read.length > 0),
  );
  useEffect(() => (isLoaded ? prepareTextSearch(companies) : undefined), [isLoaded, companies]);
  const tag = chosenTag(tags, choice);
  const { filter } = choice;
  const filterTags = useMemo(() => withUsedSystemTags(tags, allTags, filter), [tags, allTags, filter]);
  const synced = useAreTagsKnown() ? syncWithTags(choice, filterTags, seaGroups) : choice;
  if (synced !== choice) setChoice(synced);

  const tagId = tag && !isQuickFilterTag(tag) ? tag.id : null;
  const matchesNone = isUnreadable(tag?.filter_criteria);
  const shown = useMemo(() => {
    if (matchesNone) return [];
    const tagged = filterCompaniesByTagId(
      groupCompanies ? withCurrentRecords(groupCompanies, companies) : companies,
      tagId,
    );
    return applyProspectTextSearch(applyProspectAdvancedFilter(tagged, filter), appliedSearch);
  }, [matchesNone, companies, groupCompanies, tagId, filter, appliedSearch]);
  return {
    shown,
    choice,
    search,
    setSearch,
    /** The search text applied to `shown`, which lags behind typing. */
    appliedSearch,
    /** The selected tag or saved filter. */
    tag,
    filter,
    chooseTag: (id: number | null) => setChoice((current) => chooseTag(current, id, tags)),
    changeFilter: (next: ProspectAdvancedFilter) => setChoice((current) => changeFilter(current, next, tags)),
    /** Clears the conditions that name tags or groups: another member's list does not offer them. */
    clearTagsAndGroups: () =>
      setChoice((now) => ({ ...now, filter: { ...now.filter, tagIds: [], seaGroupIds: [] } })),
    /** Null while the list is loading: "all" would be less than the count of a group. */
    counts: useMemo(() => (isLoaded ? countByTag(companies, tags) : null), [isLoaded, companies, tags]),
    /** The tags that the filter offers. */
    filterTags,
    /** Companies from which the filter's other options are collected. */
    optionCompanies: useMemo(() => filterCompaniesByTagId(companies, tagId), [companies, tagId]),
  };
}
