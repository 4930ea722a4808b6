import type { ApiResult } from '@/core/http';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';

const SEA_GROUP_ID_PAGE_SIZE = 200;

/** Loads the ids of all companies in a group. */
export async function loadAllSeaGroupCompanyIds(
  sea_group_id: number,
  signal?: AbortSignal,
): Promise<ApiResult<number[]>> {
  const response = await fetchAllProspectCompanies(
    { sea_group_id },
    { pageSize: SEA_GROUP_ID_PAGE_SIZE, signal },
  );
  return response.error === undefined ? { ...response, data: response.data.map(({ id }) => id) } : response;
}
