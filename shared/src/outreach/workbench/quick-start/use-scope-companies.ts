import { useEffect, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import type { FailedResult } from '@/core/http';
import { loadedData, useReading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { useDebouncedText } from '@/platform/use-debounced-text';
import type { ProspectCompany } from '@/prospects/data/company';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { withoutColleagues } from '@/prospects/rules/scope';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { loadAllSeaGroupCompanyIds } from '../../config/sections/prospects/group-company-ids';

const PROSPECT_SEARCH_PAGE_SIZE = 200;
const PROSPECT_SEARCH_DEBOUNCE_MS = 250;
const NONE: readonly ProspectCompany[] = [];
const NO_IDS: ReadonlySet<number> = new Set();

const useNotice = (failure: FailedResult | null | undefined, fallback: string, onRetry: () => unknown) =>
  useEffect(() => {
    if (failure) showGlobalErrorNotice(failure, { fallback, onRetry });
  }, [failure, fallback, onRetry]);

/** Searches the customers when the user pauses typing. */
function useCompanySearch(keyword: string) {
  const debounced = useDebouncedText(keyword, PROSPECT_SEARCH_DEBOUNCE_MS);
  const query = keyword && debounced;
  const search = useReading(query ? ['prospect search', query] : null, (signal) =>
    fetchAllProspectCompanies(
      { q: query, lifecycle: 'active' },
      { pageSize: PROSPECT_SEARCH_PAGE_SIZE, signal },
    ),
  );
  useNotice(search.failure, '搜索潜客失败，请重试', search.retry);
  return {
    /** Undefined until the current keyword's search is answered. */
    found: keyword && query === keyword ? loadedData(search) : undefined,
    failure: keyword ? search.failure : null,
    retry: search.retry,
  };
}

/** The companies of several groups without duplicates. A group that fails to load does not hide the others. */
async function readGroups(ids: readonly number[], signal: AbortSignal) {
  const results = await Promise.all(ids.map((id) => loadAllSeaGroupCompanyIds(id, signal)));
  const failure = results.find((result): result is FailedResult => result.error !== undefined);
  const companyIds = results.flatMap((result) => (result.error === undefined ? result.data : []));
  return { data: { failure, companyIds: new Set(companyIds) }, status: 200 };
}

function useGroupMembers(groupIds: readonly number[]) {
  const groups = useReading(
    groupIds.length ? ['companies of groups', ...groupIds] : null,
    (signal) => readGroups(groupIds, signal),
    { discardOnClose: true },
  );
  const members = loadedData(groups);
  const failure = groups.failure ?? members?.failure;
  useNotice(failure, '加载公海分组潜客失败', groups.retry);
  return {
    /** Empty until they are loaded, so that no other company can be selected. */
    companyIds: members?.companyIds ?? NO_IDS,
    isLoading: groups.isLoading,
    /** Set if a selected group could not be loaded. */
    retry: groupIds.length && failure ? groups.retry : undefined,
  };
}

function emptySearchText(keyword: string, found: readonly ProspectCompany[]): string | undefined {
  if (!found.length) return `没有匹配「${keyword}」的潜客。`;
  return found.every(({ outreach_agent }) => outreach_agent)
    ? `搜到 ${found.length} 家潜客，但都已在触达池中（已在其他助手池内的潜客不会重复显示）。`
    : undefined;
}

/** The companies from which the user selects those for a new assistant. */
export function useScopeCompanies(seaGroupIds: readonly number[], typed: string) {
  const keyword = typed.trim();
  const all = useActiveCompanies();
  const search = useCompanySearch(keyword);
  const groups = useGroupMembers(seaGroupIds);
  const userId = useAuthContext(({ authData }) => authData?.userId);
  // Empty until the search is answered, or the user would select companies that he has not searched for.
  const listed = keyword ? (search.found ?? NONE) : all;
  // The new assistant belongs to the user and cannot contact a colleague's companies.
  const matches = useMemo(() => withoutColleagues(listed, userId), [listed, userId]);
  const groupCompanyIds = seaGroupIds.length ? groups.companyIds : undefined;
  const pickable = useMemo(
    () =>
      matches.filter(
        ({ id, outreach_agent }) => !outreach_agent && (!groupCompanyIds || groupCompanyIds.has(id)),
      ),
    [matches, groupCompanyIds],
  );
  return {
    /** The companies that match the search, also those in a pool. */
    matches,
    /** Those of them that are in the selected groups and in no pool yet. */
    pickable,
    areGroupsLoading: groups.isLoading,
    isSearching: keyword !== '' && !search.found && !search.failure,
    searchFailure: search.failure,
    searchAgain: search.retry,
    retryGroups: groups.retry,
    /** Explains an empty search result. */
    warning: search.found ? emptySearchText(keyword, matches) : undefined,
  };
}
export type ScopeCompanies = ReturnType<typeof useScopeCompanies>;
