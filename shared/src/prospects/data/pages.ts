import type { ApiResult, FailedResult } from '@/core/http';
import { readWithRetries } from '@/core/http/lost-response';
import { getProspectCompaniesPage, type ProspectListScope } from './calls/companies';
import type { ProspectCompany } from './company';

/** Companies per page. Requests that block the user may use up to `MAX_PAGE_SIZE`. */
const DEFAULT_PAGE_SIZE = 50;
const MAX_PAGE_SIZE = 200;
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
  pageSize?: number;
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
    ...(failure && { failure }),
  });
  let requestPage = 1;
  let page_size = pageSize;
  for (let page = 1; page <= MAX_PAGES; page += 1) {
    if (signal?.aborted) return result(ABORTED);
    const response = await getProspectCompaniesPage({ ...scope, page: requestPage, page_size });
    if (response.error !== undefined) return result(response);
    const { companies: pageData } = response.data;
    total = response.data.total ?? total;
    if (total !== undefined) totals.add(total);
    readCount += pageData.length;
    for (const company of pageData) companiesById.set(company.id, company);
    const isLast = total === undefined ? pageData.length < page_size : readCount >= total;
    const done = isLast || !pageData.length;
    onProgress({ page, pageData, total, done });
    if (done) return result();
    // Small pages show the first companies soon, but would take four times as long for the rest of a long list. Once
    // they add up to one large page, the next request is for the second large one.
    if (requestPage * page_size === MAX_PAGE_SIZE) {
      requestPage = 1;
      page_size = MAX_PAGE_SIZE;
    }
    requestPage += 1;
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

const IDS_PER_REQUEST = 200;

/** Reads companies by id, in batches because the ids are part of the URL. */
export async function fetchProspectCompaniesById(
  ids: readonly number[],
): Promise<ApiResult<ProspectCompany[]>> {
  const companies: ProspectCompany[] = [];
  for (let start = 0; start < ids.length; start += IDS_PER_REQUEST) {
    const company_basic_ids = ids.slice(start, start + IDS_PER_REQUEST);
    const response = await readWithRetries(() => fetchAllProspectCompanies({ company_basic_ids }));
    if (response.error !== undefined) return response;
    companies.push(...response.data);
  }
  return { data: companies, status: 200 };
}
