import type { ApiResult, FailedResult } from '@/core/http';
import { readWithRetries } from '@/core/http/lost-response';
import { getProspectCompaniesPage, type ProspectListScope } from './calls/companies';
import type { ProspectCompany } from './company';

const DEFAULT_PAGE_SIZE = 50;
const LARGE_PAGE = 200;
const MAX_PAGES = 10_000;

/** Reports each page as it arrives. */
interface ProspectFetchProgress {
  page: number;
  pageData: readonly ProspectCompany[];
  total: number | undefined;
  /** This was the last page; if the list changed meanwhile, it is read again. */
  done: boolean;
}
interface ProspectFetchOptions {
  /** Small pages show the first companies soon; a screen that waits for the whole list uses large ones. */
  pageSize?: typeof DEFAULT_PAGE_SIZE | typeof LARGE_PAGE;
  /** Checked before each page. */
  signal?: AbortSignal;
}
interface ProspectFetchResult {
  /** In the service's order without duplicates; incomplete if there is a `failure`. */
  companies: ProspectCompany[];
  /** The list did not change while it was read: a company missing here was removed. */
  isUnchanged: boolean;
  failure?: FailedResult;
}

const ABORTED: FailedResult = { error: 'Aborted', status: 499 };

/**
 * Returns the parameters of the nth request, from 1. Small pages would take four times as long for a long list: once they add up to
 * one large page, the second large one follows.
 */
function pageParams(request: number, firstSize: number): { page: number; page_size: number } {
  const smallPages = LARGE_PAGE / firstSize;
  return request <= smallPages
    ? { page: request, page_size: firstSize }
    : { page: request - smallPages + 1, page_size: LARGE_PAGE };
}

/** Reads every page once. Companies that change pages meanwhile appear twice or not at all. */
async function readAllOnce(
  scope: ProspectListScope,
  onProgress: (progress: ProspectFetchProgress) => void,
  { pageSize = DEFAULT_PAGE_SIZE, signal }: ProspectFetchOptions,
): Promise<ProspectFetchResult> {
  const companiesById = new Map<number, ProspectCompany>();
  const totals = new Set<number>();
  let readCount = 0;
  let total: number | undefined;
  const result = (failure?: FailedResult): ProspectFetchResult => ({
    companies: [...companiesById.values()],
    isUnchanged:
      !failure &&
      totals.size < 2 &&
      companiesById.size === readCount &&
      (total === undefined || readCount === total),
    failure,
  });
  for (let page = 1; page <= MAX_PAGES; page += 1) {
    if (signal?.aborted) return result(ABORTED);
    const params = pageParams(page, pageSize);
    const response = await getProspectCompaniesPage({ ...scope, ...params });
    if (response.error !== undefined) return result(response);
    const { companies: pageData } = response.data;
    total = response.data.total ?? total;
    if (total !== undefined) totals.add(total);
    readCount += pageData.length;
    for (const company of pageData) companiesById.set(company.id, company);
    const isLast = total === undefined ? pageData.length < params.page_size : readCount >= total;
    const done = isLast || !pageData.length;
    onProgress({ page, pageData, total, done });
    if (done) return result();
  }
  console.error('fetchProspectCompaniesIncremental: safety page limit exceeded');
  return result();
}

/**
 * Reads a list page by page, and a second time if it changed meanwhile. If it changed again, companies of both passes
 * are returned, because removed companies cannot be distinguished from missed ones.
 */
export async function fetchProspectCompaniesIncremental(
  scope: ProspectListScope,
  onProgress: (progress: ProspectFetchProgress) => void = () => undefined,
  options: ProspectFetchOptions = {},
): Promise<ProspectFetchResult> {
  const first = await readAllOnce(scope, onProgress, options);
  if (first.isUnchanged || first.failure) return first;
  const second = await readAllOnce(scope, onProgress, options);
  if (second.isUnchanged) return second;
  const secondIds = new Set(second.companies.map(({ id }) => id));
  const onlyInFirst = first.companies.filter(({ id }) => !secondIds.has(id));
  return { ...second, companies: [...second.companies, ...onlyInFirst] };
}

/** Returns every company of a list, or the error of the first page that failed. */
export async function fetchAllProspectCompanies(
  scope: ProspectListScope,
  options?: ProspectFetchOptions,
): Promise<ApiResult<ProspectCompany[]>> {
  const { companies, failure } = await fetchProspectCompaniesIncremental(scope, undefined, options);
  return failure ?? { data: companies, status: 200 };
}

/** Reads companies by id, in batches because the ids are part of the URL. */
export async function fetchProspectCompaniesById(
  ids: readonly number[],
): Promise<ApiResult<ProspectCompany[]>> {
  const companies: ProspectCompany[] = [];
  for (let start = 0; start < ids.length; start += LARGE_PAGE) {
    const company_basic_ids = ids.slice(start, start + LARGE_PAGE);
    const response = await readWithRetries(() =>
      fetchAllProspectCompanies({ company_basic_ids }, { pageSize: LARGE_PAGE }),
    );
    if (response.error !== undefined) return response;
    companies.push(...response.data);
  }
  return { data: companies, status: 200 };
}
