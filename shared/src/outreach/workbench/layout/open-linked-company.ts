import { getProspectCompaniesPage } from '@/prospects/data/calls/companies';
import type { WorkbenchBoard } from '../board/create-board';

const MOST_NAMESAKES = 50;

/**
 * A message can lead to a company that has left its pool since, for example because the user has taken it over. Where the board
 * has no company of that name, the panel of the prospect opens beside it.
 */
export async function openLinkedCompany(
  { store, host }: Pick<WorkbenchBoard, 'store' | 'host'>,
  signal: AbortSignal,
): Promise<void> {
  const { query, data, failure } = store.getState();
  const name = query.search;
  if (!data || data.isMissing || data.total || failure || signal.aborted) return;
  const answer = await getProspectCompaniesPage({ q: name, page: 1, page_size: MOST_NAMESAKES });
  if (answer.error !== undefined || signal.aborted || store.getState().query !== query) return;
  const company = answer.data.companies.find(({ display_name }) => display_name?.trim() === name);
  if (company)
    host().onOpenProspectDetail?.(
      { company_basic_id: company.id, display_name: name },
      query.agentId ?? company.outreach_agent?.id ?? 0,
    );
}
