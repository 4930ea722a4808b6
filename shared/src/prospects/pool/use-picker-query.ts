import { useDeferredValue, useMemo, useState } from 'react';
import type { ProspectCompany } from '../data/company';
import { applyProspectAdvancedFilter } from '../filter/apply';
import { EMPTY_PROSPECT_ADVANCED_FILTER } from '../filter/model';
import { applyProspectTextSearch } from '../filter/search';
import type { CompanyCardListProps } from '../list/props';
import { useScopedProspectTags } from '../rules/use-scoped-tags';
import { useCustomerContext } from '../store/store';

/** Search and filter of a picker whose companies are all at hand; a new one for each opening. */
export function usePickerQuery(companies: readonly ProspectCompany[]): CompanyCardListProps {
  const [searchQuery, onSearchQueryChange] = useState('');
  const [advancedFilter, onAdvancedFilterChange] = useState(EMPTY_PROSPECT_ADVANCED_FILTER);
  const availableTags = useScopedProspectTags(useCustomerContext((state) => state.tags));
  const wanted = useDeferredValue(searchQuery);
  const shown = useMemo(
    () => applyProspectTextSearch(applyProspectAdvancedFilter(companies, advancedFilter), wanted),
    [companies, advancedFilter, wanted],
  );
  return {
    companies: shown,
    filterOptionCompanies: companies,
    availableTags,
    searchQuery,
    onSearchQueryChange,
    advancedFilter,
    onAdvancedFilterChange,
    listFilterKey: `${wanted}|${JSON.stringify(advancedFilter)}`,
  };
}
