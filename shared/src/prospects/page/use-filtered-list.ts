import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import { applyProspectAdvancedFilter } from '../filter/apply';
import type { ProspectAdvancedFilter } from '../filter/model';
import { applyProspectTextSearch, prepareTextSearch } from '../filter/search';
import { countByTag } from '../filter/tag-bar/count-by-tag';
import { filterCompaniesByTagId, isQuickFilterTag } from '../rules/tags';
import { companiesById } from '../store/by-id';
import { useCustomerContext } from '../store/store';
import {
  changeFilter,
  chooseTag,
  chosenTag,
  syncWithTags,
  NO_TAG_FILTER,
  type TagFilter,
} from './tag-filter';

type Companies = readonly ProspectCompany[];
interface Sources {
  /** All companies of the page. */
  companies: Companies;
  /** The companies of the selected group, once loaded. */
  ofGroup: Companies | undefined;
  tags: readonly ProspectTag[];
  seaGroups: readonly { id: number }[];
  /** Filters to restore. */
  restored?: { choice: TagFilter; search: string } | undefined;
}

/** Replaces a group's companies with their current records in the main list, which is updated first. */
function withCurrentRecords(ofGroup: Companies, companies: Companies): Companies {
  const known = companiesById(companies);
  return ofGroup.map((company) => known.get(company.id) ?? company).filter(({ is_deleted }) => !is_deleted);
}

/** Filters the page's list by tag or saved filter, conditions and search. */
export function useFilteredList({ companies, ofGroup, tags, seaGroups, restored }: Sources) {
  const [choice, setChoice] = useState(restored?.choice ?? NO_TAG_FILTER);
  const [search, setSearch] = useState(restored?.search ?? '');
  const appliedSearch = useDeferredValue(search);
  const isKnown = useCustomerContext(
    ({ companiesComplete, companiesFailed, companies: read }) =>
      companiesComplete || (companiesFailed && read.length > 0),
  );
  useEffect(() => (isKnown ? prepareTextSearch(companies) : undefined), [isKnown, companies]);
  const tag = chosenTag(tags, choice);
  // The tag was deleted or belongs to another member; its conditions stay. An empty list of tags is not loaded yet.
  if (choice.tagId !== null && !tag && tags.length > 0) setChoice({ ...choice, tagId: null });
  else {
    const followed = syncWithTags(choice, tags, seaGroups);
    if (followed !== choice) setChoice(followed);
  }

  const tagId = tag && !isQuickFilterTag(tag) ? tag.id : null;
  const { filter } = choice;
  const shown = useMemo(() => {
    const carrying = filterCompaniesByTagId(
      ofGroup ? withCurrentRecords(ofGroup, companies) : companies,
      tagId,
    );
    return applyProspectTextSearch(applyProspectAdvancedFilter(carrying, filter), appliedSearch);
  }, [companies, ofGroup, tagId, filter, appliedSearch]);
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
    chooseTag: (id: number | null) => setChoice((now) => chooseTag(now, id, tags)),
    changeFilter: (next: ProspectAdvancedFilter) => setChoice((now) => changeFilter(now, next, tags)),
    /** Clears the group condition for another member's companies, which are in none of the user's groups. */
    clearGroups: () =>
      setChoice((now) =>
        now.filter.seaGroupIds.length ? { ...now, filter: { ...now.filter, seaGroupIds: [] } } : now,
      ),
    /** Null while the list is loading: "all" would be less than the count of a group. */
    counts: useMemo(() => (isKnown ? countByTag(companies, tags) : null), [isKnown, companies, tags]),
    /** Companies from which the filter's options are collected. */
    optionCompanies: useMemo(() => filterCompaniesByTagId(companies, tagId), [companies, tagId]),
  };
}
