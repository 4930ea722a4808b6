import { useDeferredValue, useMemo, useState } from 'react';
import type { ProspectCompany } from '../data/company';
import { applyProspectAdvancedFilter } from '../filter/apply';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '../filter/model';
import { applyProspectTextSearch } from '../filter/search';
import { useAllTags } from '../grouping/use-all-tags';
import type { CompanyCardListProps } from '../list/props';
import { useScopedProspectTags } from '../rules/use-scoped-tags';

/** Search and filter for a picker that has all its companies in memory; reset with each opening. */
export function usePickerQuery(companies: readonly ProspectCompany[]): CompanyCardListProps {
  const [searchQuery, onSearchQueryChange] = useState('');
  const [advancedFilter, onAdvancedFilterChange] = useState(EMPTY_PROSPECT_ADVANCED_FILTER);
  const availableTags = useScopedProspectTags(useAllTags());
  const appliedSearch = useDeferredValue(searchQuery);
  const shown = useMemo(
    () => applyProspectTextSearch(applyProspectAdvancedFilter(companies, advancedFilter), appliedSearch),
    [companies, advancedFilter, appliedSearch],
  );
  return {
    companies: shown,
    filterOptionCompanies: companies,
    availableTags,
    searchQuery,
    onSearchQueryChange,
    advancedFilter,
    onAdvancedFilterChange,
    listFilterKey: `${appliedSearch}|${JSON.stringify(advancedFilter)}`,
  };
}
