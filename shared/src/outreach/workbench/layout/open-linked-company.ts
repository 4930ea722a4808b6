import { getProspectCompaniesPage } from '@/prospects/data/calls/companies';
import type { WorkbenchBoard } from '../board/create-board';

const MAX_MATCHES = 50;

/**
 * Opens the company's detail panel if a link leads to a company that is no longer in a pool, for example because the
 * user has taken it over.
 */
export async function openLinkedCompany(
  { store, getProps }: Pick<WorkbenchBoard, 'store' | 'getProps'>,
  signal: AbortSignal,
): Promise<void> {
  const { query, data, failure } = store.getState();
  const name = query.search;
  const isBoardEmpty = data?.total === 0 && !data.areCompaniesMissing && !failure;
  if (!isBoardEmpty || signal.aborted) return;
  const response = await getProspectCompaniesPage({ q: name, page: 1, page_size: MAX_MATCHES });
  if (response.error !== undefined || signal.aborted || store.getState().query !== query) return;
  const company = response.data.companies.find(({ display_name }) => display_name?.trim() === name);
  if (company)
    getProps().onOpenProspectDetail(
      { company_basic_id: company.id, display_name: name },
      query.agentId ?? company.outreach_agent?.id ?? 0,
    );
}
