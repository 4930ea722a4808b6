import type { ApiResult, FailedResult } from '@/core/http';
import { readWithRetries } from '@/core/http/lost-response';
import { getProspectCompaniesPage, type ProspectListScope } from './calls/companies';
import type { ProspectCompany } from './company';

/** Companies a page. Short lists that are waited for may ask for up to `LARGEST_PAGE`. */
export const DEFAULT_PAGE_SIZE = 50;
const LARGEST_PAGE = 200;
const MOST_PAGES = 10_000;

/** One page, as soon as it is there. */
export interface ProspectFetchProgress {
  page: number;
  pageData: readonly ProspectCompany[];
  total: number | undefined;
  /** No further page is needed, unless the list has changed meanwhile. */
  done: boolean;
}
interface ProspectFetchOptions {
  pageSize?: number;
  /** Looked at before each page. */
  signal?: AbortSignal;
}
interface ProspectFetchResult {
  /** In the order of the service, each once; only a part where there is a `failure`. */
  companies: ProspectCompany[];
  /** The list stood still while it was read: a company that is not in it is gone. */
  isSteady: boolean;
  failure?: FailedResult;
}

const ABORTED: FailedResult = { error: 'Aborted', status: 499 };

/** Reads every page once. What moves up or down a page meanwhile comes twice or not at all. */
async function readThrough(
  scope: ProspectListScope,
  onProgress: (progress: ProspectFetchProgress) => void,
  { pageSize = DEFAULT_PAGE_SIZE, signal }: ProspectFetchOptions,
): Promise<ProspectFetchResult> {
  const found = new Map<number, ProspectCompany>();
  const totals = new Set<number>();
  let [count, total]: [number, number | undefined] = [0, undefined];
  const result = (failure?: FailedResult): ProspectFetchResult => ({
    companies: [...found.values()],
    isSteady: !failure && totals.size < 2 && found.size === count && (total === undefined || count === total),
    ...(failure && { failure }),
  });
  let [place, page_size] = [1, pageSize];
  for (let page = 1; page <= MOST_PAGES; page += 1) {
    if (signal?.aborted) return result(ABORTED);
    const answer = await getProspectCompaniesPage({ ...scope, page: place, page_size });
    if (answer.error !== undefined) return result(answer);
    const { companies: pageData } = answer.data;
    total = answer.data.total ?? total;
    if (total !== undefined) totals.add(total);
    count += pageData.length;
    for (const company of pageData) found.set(company.id, company);
    const isLast = total === undefined ? pageData.length < page_size : count >= total;
    const done = isLast || !pageData.length;
    onProgress({ page, pageData, total, done });
    if (done) return result();
    // The first ones are soon there; thousands more would take four times as long in small pages.
    if (place * page_size === LARGEST_PAGE) [place, page_size] = [1, LARGEST_PAGE];
    place += 1;
  }
  console.error('fetchProspectCompaniesIncremental: safety page limit exceeded');
  return result();
}

/**
 * Reads a list page by page. One that changed meanwhile is read once more, so that it ends as the service has it.
 * Where it changed again, all that came is kept: nobody can tell then what is gone.
 */
export async function fetchProspectCompaniesIncremental(
  scope: ProspectListScope,
  onProgress: (progress: ProspectFetchProgress) => void = () => undefined,
  options: ProspectFetchOptions = {},
): Promise<ProspectFetchResult> {
  const first = await readThrough(scope, onProgress, options);
  if (first.isSteady || first.failure) return first;
  const second = await readThrough(scope, onProgress, options);
  if (second.isSteady) return second;
  const known = new Set(second.companies.map(({ id }) => id));
  const others = first.companies.filter(({ id }) => !known.has(id));
  return { ...second, companies: [...second.companies, ...others] };
}

/** Every company of a list, or none. */
export async function fetchAllProspectCompanies(
  scope: ProspectListScope,
  options?: ProspectFetchOptions,
): Promise<ApiResult<ProspectCompany[]>> {
  const { companies, failure } = await fetchProspectCompaniesIncremental(scope, undefined, options);
  return failure ?? { data: companies, status: 200 };
}

const IDS_PER_READING = 200;

/** These companies as the service has them now. The ids stand in the address, which has no room for thousands. */
export async function fetchProspectCompaniesById(
  ids: readonly number[],
): Promise<ApiResult<ProspectCompany[]>> {
  const companies: ProspectCompany[] = [];
  for (let first = 0; first < ids.length; first += IDS_PER_READING) {
    const company_basic_ids = ids.slice(first, first + IDS_PER_READING);
    const answer = await readWithRetries(() => fetchAllProspectCompanies({ company_basic_ids }));
    if (answer.error !== undefined) return answer;
    companies.push(...answer.data);
  }
  return { data: companies, status: 200 };
}
