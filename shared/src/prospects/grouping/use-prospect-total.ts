import { useReading, type Reading } from '@/core/reading';
import { getProspectCompaniesPage, type ProspectListScope } from '../data/calls/companies';

/** Returns the number of prospects, read by requesting a page of one. */
export function useProspectTotal(scope: ProspectListScope | null): Reading<number | null> {
  return useReading(scope && ['prospects', 'total', JSON.stringify(scope)], async () => {
    const response = await getProspectCompaniesPage({ ...scope, page: 1, page_size: 1 });
    return response.error === undefined ? { ...response, data: response.data.total ?? null } : response;
  });
}
