import { getAgentResults, getAgentWorkspaceSummary, type AgentWorkspaceSummary } from '@/agents/calls/runs';
import type { ApiResult, FailedResult } from '@/core/http';
import { getProspectCompaniesPage } from '@/prospects/data/calls/companies';
import type { ProspectCompany } from '@/prospects/data/company';
import { awaitingNewRun, type Bucket, type RunState } from './run-state';

const RESULT_PAGE_SIZE = 100;
const COMPANY_CHUNK = 200;
/** The maximum number of listed companies per bucket. */
const MAX_COMPANIES = 1000;

interface PartialList<Item> {
  items: Item[];
  /** The failure that left the list incomplete. */
  failure?: FailedResult;
}

async function fetchAudienceCompanyIds(
  agentId: number,
  bucket: Bucket,
  signal: AbortSignal,
): Promise<PartialList<number> & { total: number }> {
  const ids = new Set<number>();
  let total = 0;
  for (let page = 1; (page - 1) * RESULT_PAGE_SIZE < MAX_COMPANIES && !signal.aborted; page++) {
    const response = await getAgentResults(agentId, { bucket, page, pageSize: RESULT_PAGE_SIZE });
    if (response.error !== undefined) return { items: [...ids], total, failure: response };
    const { items } = response.data;
    ({ total } = response.data);
    for (const { id } of items) ids.add(id);
    if (!items.length || page * RESULT_PAGE_SIZE >= total) break;
  }
  return { items: [...ids], total };
}

/** Loads companies in the order of `ids`; omits those that the service does not return. */
async function fetchCompaniesByIds(
  ids: readonly number[],
  signal: AbortSignal,
): Promise<PartialList<ProspectCompany>> {
  const loadedById = new Map<number, ProspectCompany>();
  let failure: FailedResult | undefined;
  for (let from = 0; from < ids.length && !signal.aborted; from += COMPANY_CHUNK) {
    const company_basic_ids = ids.slice(from, from + COMPANY_CHUNK);
    const response = await getProspectCompaniesPage({
      page: 1,
      page_size: company_basic_ids.length,
      company_basic_ids,
    });
    if (response.error !== undefined) failure = response;
    else for (const company of response.data.companies) loadedById.set(company.id, company);
  }
  return { items: ids.flatMap((id) => loadedById.get(id) ?? []), failure };
}

interface FoundCompanies {
  companies: ProspectCompany[];
  /** The number of all companies, including those not listed. */
  total: number;
  isPartial: boolean;
  /** There are more companies than the maximum. */
  isTruncated: boolean;
}

/** Loads the companies of a bucket. An incomplete list is returned only if no list is visible yet. */
export async function fetchAudienceCompanies(
  agentId: number,
  bucket: Bucket,
  signal: AbortSignal,
  hasVisibleList: () => boolean,
): Promise<ApiResult<FoundCompanies>> {
  const ids = await fetchAudienceCompanyIds(agentId, bucket, signal);
  const loaded = await fetchCompaniesByIds(ids.items, signal);
  const failure = ids.failure ?? loaded.failure;
  if (failure && (!loaded.items.length || hasVisibleList())) return failure;
  return {
    status: 200,
    data: {
      companies: loaded.items,
      total: ids.total,
      isPartial: failure !== undefined,
      isTruncated: !failure && ids.total > MAX_COMPANIES,
    },
  };
}

/** The state of an audience's runs and its totals, as far as known. */
export interface AudienceReport {
  summary: AgentWorkspaceSummary | undefined;
  totals: Partial<Record<Bucket, number>>;
}

/** Loads everything that changes during a run. Values that fail to load are taken from the previous report. */
export async function readAudienceReport(
  agentId: number,
  previousReport: () => AudienceReport | undefined,
): Promise<ApiResult<AudienceReport>> {
  const count = (bucket: Bucket) => getAgentResults(agentId, { bucket, pageSize: 1 });
  const [summary, current, past, all] = await Promise.all([
    getAgentWorkspaceSummary(agentId),
    count('current'),
    count('past'),
    count('all'),
  ]);
  if ([summary, current, past, all].every(({ error }) => error !== undefined)) return summary as FailedResult;
  const previous = previousReport();
  const totalOf = (response: typeof all, fallback?: number) =>
    response.error === undefined ? response.data.total : fallback;
  const totals = {
    // Not taken from the previous report, since the summary has a newer number (`computeAudienceBucketCounts`).
    current: totalOf(current),
    past: totalOf(past, previous?.totals.past),
    all: totalOf(all, previous?.totals.all),
  };
  return {
    status: 200,
    data: {
      summary: summary.error === undefined ? summary.data : previous?.summary,
      totals: Object.fromEntries(Object.entries(totals).filter(([, total]) => total !== undefined)),
    },
  };
}

/** The number of companies in each bucket. Once a new run has started, the previous one counts as past. */
export function computeAudienceBucketCounts(
  state: Pick<RunState, 'summary' | 'start'>,
  totals: AudienceReport['totals'],
): Record<Bucket, number> {
  const isPending = awaitingNewRun(state);
  const current = isPending ? 0 : (totals.current ?? state.summary?.latest_run?.found_count ?? 0);
  const past = (totals.past ?? 0) + (isPending ? (state.start?.before?.baselineFoundCount ?? 0) : 0);
  return { current, past, all: totals.all ?? current + past };
}

const NOTHING_FOUND: Record<Bucket, string> = {
  past: '还没有往期客户。',
  current: '最近一次还没有找到客户，点「开始找客」开始。',
  all: '还没有客户，点「开始找客」开始。',
};
export const resolveAudienceResultEmptyText = (bucket: Bucket, isRunActive: boolean): string =>
  isRunActive ? '正在逐家插入客户…' : NOTHING_FOUND[bucket];
