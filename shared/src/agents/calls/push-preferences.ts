import { apiCall, jsonRequest, type ApiResult } from '@/core/http';

/** What a phone may tell its user. */
export interface PushPreferences {
  /** A run that began by itself has ended. */
  agent_schedule_result_enabled: boolean;
}

/** Nothing when there is no record, or none could be read: then everything is on. */
export async function getPushPreferences(): Promise<PushPreferences | null> {
  const { data, status } = await apiCall<{ data?: PushPreferences }>('/push/preferences');
  return status === 200 ? ((data as { data?: PushPreferences } | undefined)?.data ?? null) : null;
}
export const updatePushPreferences = (preferences: PushPreferences): Promise<ApiResult> =>
  apiCall('/push/preferences', jsonRequest('PUT', preferences));
