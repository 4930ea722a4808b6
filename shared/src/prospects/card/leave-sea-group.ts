import { apiCall, jsonRequest, type ApiResult } from '@/core/http';

export const removeProspectSeaGroupMembers = (
  groupId: number,
  body: { company_basic_ids: readonly number[] },
): Promise<ApiResult> => apiCall(`/prospect/sea-groups/${groupId}/members/remove`, jsonRequest('POST', body));
