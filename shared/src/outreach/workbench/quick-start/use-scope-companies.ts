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

/** The companies of several groups without duplicates. A group that fails to load does not hide the others. */
async function readGroups(ids: readonly number[], signal: AbortSignal) {
  const results = await Promise.all(ids.map((id) => loadAllSeaGroupCompanyIds(id, signal)));
  const failure = results.find((result): result is FailedResult => result.error !== undefined);
  const companyIds = results.flatMap((result) => (result.error === undefined ? result.data : []));
  return { data: { failure, companyIds: new Set(companyIds) }, status: 200 };
}

function emptySearchText(keyword: string, found: readonly ProspectCompany[]): string | undefined {
  if (!found.length) return `没有匹配「${keyword}」的潜客。`;
  return found.every(({ outreach_agent }) => outreach_agent)
    ? `搜到 ${found.length} 家潜客，但都已在触达池中（已在其他助手池内的潜客不会重复显示）。`
    : undefined;
}

/**
 * The companies that can be selected for a new assistant: in the selected groups, matching the search, and in no pool
 * yet.
 */
export function useScopeCompanies(seaGroupIds: readonly number[], typed: string) {
  const all = useActiveCompanies();
  const keyword = typed.trim();
  const debounced = useDebouncedText(keyword, PROSPECT_SEARCH_DEBOUNCE_MS);
  const query = keyword && debounced;
  const search = useReading(query ? ['prospect search', query] : null, (signal) =>
    fetchAllProspectCompanies(
      { q: query, lifecycle: 'active' },
      { pageSize: PROSPECT_SEARCH_PAGE_SIZE, signal },
    ),
  );
  const groups = useReading(
    seaGroupIds.length ? ['companies of groups', ...seaGroupIds] : null,
    (signal) => readGroups(seaGroupIds, signal),
    { discardOnClose: true },
  );
  useNotice(search.failure, '搜索潜客失败，请重试', search.retry);
  const groupsFailure = groups.failure ?? loadedData(groups)?.failure;
  useNotice(groupsFailure, '加载公海分组潜客失败', groups.retry);

  const found = keyword && query === keyword ? loadedData(search) : undefined;
  // Nothing can be selected until the search is answered: the user would take companies that he has not searched for.
  const listed = keyword ? (found ?? NONE) : all;
  const userId = useAuthContext(({ authData }) => authData?.userId);
  // The new assistant belongs to the user and cannot contact a colleague's companies.
  const matches = useMemo(() => withoutColleagues(listed, userId), [listed, userId]);
  // Without the groups' members nothing can be selected either.
  const groupCompanyIds = seaGroupIds.length ? (loadedData(groups)?.companyIds ?? NO_IDS) : undefined;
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
    pickable,
    areGroupsLoading: seaGroupIds.length > 0 && groups.isLoading,
    isSearching: keyword !== '' && !found && !search.failure,
    searchFailure: keyword ? search.failure : null,
    searchAgain: search.retry,
    /** Set if a selected group could not be loaded. */
    retryGroups: seaGroupIds.length && groupsFailure ? groups.retry : undefined,
    /** Explains an empty search result. */
    warning: found ? emptySearchText(keyword, matches) : undefined,
  };
}
export type ScopeCompanies = ReturnType<typeof useScopeCompanies>;
