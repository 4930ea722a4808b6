import type { ApiResult } from '@/core/http';
import { removeProspectSeaGroupMembers } from '../data/calls/sea-groups';
import type { ProspectCompany } from '../data/company';
import { fetchProspectCompaniesById } from '../data/pages';

interface LeftGroup {
  /** Companies without a group now. */
  left: number[];
  /** Companies that another device moved to another group; they stay there. */
  moved: ProspectCompany[];
}

/** Removes companies from their displayed group. The service ignores those that are no longer in it. */
export async function leaveGroup(group: number, ids: readonly number[]): Promise<ApiResult<LeftGroup>> {
  const response = await removeProspectSeaGroupMembers(group, ids);
  if (response.error !== undefined) return response;
  const { removed = ids.length } = response.data;
  if (removed >= ids.length) return { ...response, data: { left: [...ids], moved: [] } };
  const current = await fetchProspectCompaniesById(ids);
  if (current.error !== undefined) return current;
  const moved = current.data.filter(({ sea_groups }) => sea_groups?.length);
  const stays = new Set(moved.map(({ id }) => id));
  return { ...response, data: { left: ids.filter((id) => !stays.has(id)), moved } };
}

export const movedElsewhere = ({ sea_groups }: ProspectCompany): string =>
  `该潜客已在别处移至「${sea_groups?.[0]?.name ?? ''}」，没有退出`;
