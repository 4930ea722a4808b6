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
import { changeFilter, chooseTag, chosenTag, followTags, NO_CHOICE, type Choice } from './choice';

type Companies = readonly ProspectCompany[];
interface Sources {
  /** All that the page is about. */
  companies: Companies;
  /** Those of the chosen group, once they are there. */
  ofGroup: Companies | undefined;
  tags: readonly ProspectTag[];
  seaGroups: readonly { id: number }[];
  /** What narrowed the list when it was left. */
  before?: { choice: Choice; search: string } | undefined;
}

/** The companies of a group as the list knows them now: it hears of changes first. */
function freshest(ofGroup: Companies, companies: Companies): Companies {
  const known = companiesById(companies);
  return ofGroup.map((company) => known.get(company.id) ?? company).filter(({ is_deleted }) => !is_deleted);
}

/** One tag or saved filter, further conditions and a search narrow the page's list, one after another. */
export function useNarrowing({ companies, ofGroup, tags, seaGroups, before }: Sources) {
  const [choice, setChoice] = useState(before?.choice ?? NO_CHOICE);
  const [search, setSearch] = useState(before?.search ?? '');
  const wanted = useDeferredValue(search);
  const isKnown = useCustomerContext(
    ({ companiesComplete, companiesFailed, companies: read }) =>
      companiesComplete || (companiesFailed && read.length > 0),
  );
  useEffect(() => (isKnown ? prepareTextSearch(companies) : undefined), [isKnown, companies]);
  const tag = chosenTag(tags, choice);
  // It was deleted, or belongs to a member who is no longer on show. Its conditions stay.
  // While no tag is known, they are not there yet.
  if (choice.tagId !== null && !tag && tags.length > 0) setChoice({ ...choice, tagId: null });
  else {
    const followed = followTags(choice, tags, seaGroups);
    if (followed !== choice) setChoice(followed);
  }

  const tagId = tag && !isQuickFilterTag(tag) ? tag.id : null;
  const { filter } = choice;
  const shown = useMemo(() => {
    const carrying = filterCompaniesByTagId(ofGroup ? freshest(ofGroup, companies) : companies, tagId);
    return applyProspectTextSearch(applyProspectAdvancedFilter(carrying, filter), wanted);
  }, [companies, ofGroup, tagId, filter, wanted]);
  return {
    shown,
    choice,
    search,
    setSearch,
    /** The search that `shown` has followed. */
    wanted,
    /** Chosen: a label or a saved filter. */
    tag,
    filter,
    chooseTag: (id: number | null) => setChoice((now) => chooseTag(now, id, tags)),
    changeFilter: (next: ProspectAdvancedFilter) => setChoice((now) => changeFilter(now, next, tags)),
    /** For another member's companies, which are in none of the user's groups. */
    dropGroups: () =>
      setChoice((now) =>
        now.filter.seaGroupIds.length ? { ...now, filter: { ...now.filter, seaGroupIds: [] } } : now,
      ),
    /** Not told while the list is still coming: "all" would be fewer than stand in one group. */
    counts: useMemo(() => (isKnown ? countByTag(companies, tags) : null), [isKnown, companies, tags]),
    /** What the filter's choices are made of. */
    optionCompanies: useMemo(() => filterCompaniesByTagId(companies, tagId), [companies, tagId]),
  };
}
