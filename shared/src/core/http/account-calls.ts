import { apiCall, jsonRequest } from './api-call';
import { ApiFailure, type ApiResult } from './api-result';

/** Small calls about the signed-in user's account. */
export interface UserInfo {
  user_id: string;
  [field: string]: unknown;
}
export interface PushPreferences {
  agent_schedule_result_enabled: boolean;
}

const userPath = (userId: string): string => `/user-info/${encodeURIComponent(userId)}`;

export async function getUserInfo<Record = UserInfo>(
  userId: string,
  token?: string | null,
): Promise<ApiResult<Record> & { success: boolean }> {
  const result = await apiCall<Record>(userPath(userId), {}, undefined, 'web', false, token);
  return { success: result.status === 200, ...result };
}

/** Sends the changed fields; throws when the service refuses them. */
export async function updateUserInfo<Record = UserInfo>(
  fields: UserInfo,
  token?: string | null,
): Promise<Record | undefined> {
  const request = jsonRequest('PATCH', fields);
  const result = await apiCall<Record>(userPath(fields.user_id), request, undefined, 'web', false, token);
  if (!result.error) return result.data;
  console.error('Error updating user info:', result.error);
  throw new ApiFailure(result);
}

export async function unbindEmail(
  userId: string,
  body: { email: string; otp: string },
  token?: string | null,
) {
  const { data, error } = await apiCall<{ message?: string } | null>(
    `${userPath(userId)}/unbind-email`,
    jsonRequest('POST', { email: body.email, otp: body.otp }),
    undefined,
    'web',
    false,
    token,
  );
  return error
    ? { success: false as const, error }
    : { success: true as const, message: data?.message || '邮箱解绑成功' };
}

export async function activateInvitationCode(code: string, token?: string | null) {
  const request = jsonRequest('POST', { code });
  const { data, error, status } = await apiCall<{ data?: unknown } | null>(
    '/invitation-code/activate',
    request,
    undefined,
    'web',
    false,
    token,
  );
  return error ? { success: false, error } : { success: status === 200, data: data?.data };
}

export async function getPushPreferences(): Promise<PushPreferences | undefined> {
  const { data, status } = await apiCall<{ data?: PushPreferences } | null>('/push/preferences');
  return status === 200 ? (data?.data ?? undefined) : undefined;
}

export const updatePushPreferences = (preferences: PushPreferences): Promise<ApiResult> =>
  apiCall('/push/preferences', jsonRequest('PUT', preferences));
