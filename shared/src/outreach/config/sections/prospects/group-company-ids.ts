import type { ApiResult } from '@/core/http';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';

const SEA_GROUP_ID_PAGE_SIZE = 200;

/** Every company of a group, by id. */
export async function loadAllSeaGroupCompanyIds(
  sea_group_id: number,
  signal?: AbortSignal,
): Promise<ApiResult<number[]>> {
  const answer = await fetchAllProspectCompanies(
    { sea_group_id },
    { pageSize: SEA_GROUP_ID_PAGE_SIZE, ...(signal && { signal }) },
  );
  return answer.error === undefined ? { ...answer, data: answer.data.map(({ id }) => id) } : answer;
}
