import { getAgentResults, getAgentWorkspaceSummary, type AgentWorkspaceSummary } from '@/agents/calls/runs';
import type { ApiResult, FailedResult } from '@/core/http';
import { getProspectCompaniesPage } from '@/prospects/data/calls/companies';
import type { ProspectCompany } from '@/prospects/data/company';
import { awaitingNewRun, type Bucket, type RunState } from './run-state';

const RESULT_PAGE_SIZE = 100;
const COMPANY_CHUNK = 200;
/** More of one bucket are counted, not listed. */
const MAX_COMPANIES = 1000;

interface Part<Item> {
  items: Item[];
  /** What broke it off. */
  failure?: FailedResult;
}

async function fetchAudienceCompanyIds(
  agentId: number,
  bucket: Bucket,
  signal: AbortSignal,
): Promise<Part<number> & { total: number }> {
  const ids = new Set<number>();
  let total = 0;
  for (let page = 1; (page - 1) * RESULT_PAGE_SIZE < MAX_COMPANIES && !signal.aborted; page++) {
    const answer = await getAgentResults(agentId, { bucket, page, pageSize: RESULT_PAGE_SIZE });
    if (answer.error !== undefined) return { items: [...ids], total, failure: answer };
    const { items } = answer.data;
    ({ total } = answer.data);
    for (const { id } of items) ids.add(id);
    if (!items.length || page * RESULT_PAGE_SIZE >= total) break;
  }
  return { items: [...ids], total };
}

/** In the order of the ids; those that the service does not give are left out. */
async function fetchCompaniesByIds(
  ids: readonly number[],
  signal: AbortSignal,
): Promise<Part<ProspectCompany>> {
  const known = new Map<number, ProspectCompany>();
  let failure: FailedResult | undefined;
  for (let from = 0; from < ids.length && !signal.aborted; from += COMPANY_CHUNK) {
    const company_basic_ids = ids.slice(from, from + COMPANY_CHUNK);
    const answer = await getProspectCompaniesPage({
      page: 1,
      page_size: company_basic_ids.length,
      company_basic_ids,
    });
    if (answer.error !== undefined) failure = answer;
    else for (const company of answer.data.companies) known.set(company.id, company);
  }
  return { items: ids.flatMap((id) => known.get(id) ?? []), ...(failure && { failure }) };
}

interface FoundCompanies {
  companies: ProspectCompany[];
  /** As many as there are, also where not all are listed. */
  total: number;
  isPartial: boolean;
  /** There are more than are ever listed. */
  isCut: boolean;
}

/** The companies of a bucket. A part of them is better than nothing, but takes no fuller list's place. */
export async function fetchAudienceCompanies(
  agentId: number,
  bucket: Bucket,
  signal: AbortSignal,
  isAnythingShown: () => boolean,
): Promise<ApiResult<FoundCompanies>> {
  const ids = await fetchAudienceCompanyIds(agentId, bucket, signal);
  const found = await fetchCompaniesByIds(ids.items, signal);
  const failure = ids.failure ?? found.failure;
  if (failure && (!found.items.length || isAnythingShown())) return failure;
  return {
    status: 200,
    data: {
      companies: found.items,
      total: ids.total,
      isPartial: failure !== undefined,
      isCut: !failure && ids.total > MAX_COMPANIES,
    },
  };
}

/** How an audience stands; what could not be read is missing. */
export interface AudienceReport {
  summary: AgentWorkspaceSummary | undefined;
  totals: Partial<Record<Bucket, number>>;
}

/** Reads everything that changes while an audience runs. What fails alone stays as it was known. */
export async function readAudienceReport(
  agentId: number,
  known: () => AudienceReport | undefined,
): Promise<ApiResult<AudienceReport>> {
  const count = (bucket: Bucket) => getAgentResults(agentId, { bucket, pageSize: 1 });
  const [summary, current, past, all] = await Promise.all([
    getAgentWorkspaceSummary(agentId),
    count('current'),
    count('past'),
    count('all'),
  ]);
  if ([summary, current, past, all].every(({ error }) => error !== undefined)) return summary as FailedResult;
  const before = known();
  const totalOf = (answer: typeof all, otherwise?: number) =>
    answer.error === undefined ? answer.data.total : otherwise;
  const totals = {
    // Without it the summary has the figure.
    current: totalOf(current),
    past: totalOf(past, before?.totals.past),
    all: totalOf(all, before?.totals.all),
  };
  return {
    status: 200,
    data: {
      summary: summary.error === undefined ? summary.data : before?.summary,
      totals: Object.fromEntries(Object.entries(totals).filter(([, total]) => total !== undefined)),
    },
  };
}

/** How many companies each bucket has. A run that has just been started already makes the one before it a past one. */
export function computeAudienceBucketCounts(
  state: Pick<RunState, 'summary' | 'start'>,
  totals: AudienceReport['totals'],
): Record<Bucket, number> {
  const isAwaited = awaitingNewRun(state);
  const current = isAwaited ? 0 : (totals.current ?? state.summary?.latest_run?.found_count ?? 0);
  const past = (totals.past ?? 0) + (isAwaited ? (state.start?.before?.baselineFoundCount ?? 0) : 0);
  return { current, past, all: totals.all ?? current + past };
}

const NOTHING_FOUND: Record<Bucket, string> = {
  past: '还没有往期客户。',
  current: '最近一次还没有找到客户，点「开始找客」开始。',
  all: '还没有客户，点「开始找客」开始。',
};
export const resolveAudienceResultEmptyText = (bucket: Bucket, isAtWork: boolean): string =>
  isAtWork ? '正在逐家插入客户…' : NOTHING_FOUND[bucket];
