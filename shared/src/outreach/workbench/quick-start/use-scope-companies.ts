import { useEffect, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import type { FailedResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { useSettled } from '@/platform/use-settled';
import type { ProspectCompany } from '@/prospects/data/company';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { withoutColleagues } from '@/prospects/rules/scope';
import { useActiveCompanies } from '@/prospects/store/use-company';
import { loadAllSeaGroupCompanyIds } from '../../config/sections/prospects/group-company-ids';

const PROSPECT_SEARCH_PAGE_SIZE = 200;
const PROSPECT_SEARCH_DEBOUNCE_MS = 250;

const useNotice = (failure: FailedResult | null | undefined, fallback: string) =>
  useEffect(() => {
    if (failure) showGlobalErrorNotice(failure, { fallback });
  }, [failure, fallback]);

/** The companies of several groups, each once. One group that cannot be read does not hide the others. */
async function readGroups(ids: readonly number[], signal: AbortSignal) {
  const answers = await Promise.all(ids.map((id) => loadAllSeaGroupCompanyIds(id, signal)));
  const failure = answers.find((answer): answer is FailedResult => answer.error !== undefined);
  const companyIds = answers.flatMap((answer) => (answer.error === undefined ? answer.data : []));
  return { data: { failure, companyIds: new Set(companyIds) }, status: 200 };
}

function whyNobody(keyword: string, found: readonly ProspectCompany[]): string | undefined {
  if (!found.length) return `没有匹配「${keyword}」的潜客。`;
  return found.every(({ outreach_agent }) => outreach_agent)
    ? `搜到 ${found.length} 家潜客，但都已在触达池中（已在其他助手池内的潜客不会重复显示）。`
    : undefined;
}

/** Which companies can be picked for a new assistant: those of the groups, found by the service, that nobody follows yet. */
export function useScopeCompanies(seaGroupIds: readonly number[], typed: string) {
  const all = useActiveCompanies();
  const keyword = typed.trim();
  const settled = useSettled(keyword, PROSPECT_SEARCH_DEBOUNCE_MS);
  const wanted = keyword && settled;
  const search = useReading(
    wanted ? ['prospect search', wanted] : null,
    (signal) =>
      fetchAllProspectCompanies(
        { q: wanted, lifecycle: 'active' },
        { pageSize: PROSPECT_SEARCH_PAGE_SIZE, signal },
      ),
    { keepPreviousData: true },
  );
  const groups = useReading(
    seaGroupIds.length ? ['companies of groups', ...seaGroupIds] : null,
    (signal) => readGroups(seaGroupIds, signal),
    { discardOnClose: true },
  );
  useNotice(search.failure, '搜索潜客失败，请重试');
  useNotice(groups.failure ?? groups.data?.failure, '加载公海分组潜客失败');

  const isFound = keyword !== '' && wanted === keyword && !search.isLoading && search.data !== undefined;
  const found = keyword ? search.data : undefined;
  const userId = useAuthContext(({ authData }) => authData?.userId);
  // The new assistant is the user's, and cannot follow a colleague's companies.
  const source = useMemo(() => withoutColleagues(found ?? all, userId), [found, all, userId]);
  const allowed = seaGroupIds.length ? groups.data?.companyIds : undefined;
  const pickable = useMemo(
    () => source.filter(({ id, outreach_agent }) => !outreach_agent && (!allowed || allowed.has(id))),
    [source, allowed],
  );
  return {
    source,
    pickable,
    isLoading: seaGroupIds.length > 0 && groups.isLoading,
    isSearching: keyword !== '' && !isFound && !search.failure,
    searchFailure: keyword ? search.failure : null,
    searchAgain: search.retry,
    /** Why a search leaves nothing to pick. */
    warning: isFound ? whyNobody(keyword, source) : undefined,
  };
}
