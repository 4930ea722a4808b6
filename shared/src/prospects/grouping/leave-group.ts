import type { ApiResult } from '@/core/http';
import { removeProspectSeaGroupMembers } from '../data/calls/sea-groups';
import type { ProspectCompany } from '../data/company';
import { fetchProspectCompaniesById } from '../data/pages';

interface LeaveResult {
  /** Companies that left the group and are in no other. */
  removedIds: number[];
  /** Companies that another device moved to another group; they stay there. */
  movedElsewhere: ProspectCompany[];
}

/** Removes companies from their displayed group. The service ignores those that are no longer in it. */
export async function leaveGroup(group: number, ids: readonly number[]): Promise<ApiResult<LeaveResult>> {
  const response = await removeProspectSeaGroupMembers(group, ids);
  if (response.error !== undefined) return response;
  const { removed = ids.length } = response.data;
  if (removed >= ids.length) return { ...response, data: { removedIds: [...ids], movedElsewhere: [] } };
  const current = await fetchProspectCompaniesById(ids);
  if (current.error !== undefined) return current;
  const movedElsewhere = current.data.filter(({ sea_groups }) => sea_groups?.length);
  const movedIds = new Set(movedElsewhere.map(({ id }) => id));
  return { ...response, data: { removedIds: ids.filter((id) => !movedIds.has(id)), movedElsewhere } };
}

export const movedElsewhereText = ({ sea_groups }: ProspectCompany): string =>
  `该潜客已在别处移至「${sea_groups?.[0]?.name ?? ''}」，没有退出`;
