import { apiCall, callWith } from './api-call';
import type { ApiResult } from './api-result';
import { sendChange } from './change';
import { readBody, wholeBody } from './read-response';

/** The signed-in user's record; fields vary. */
export interface UserInfo {
  user_id: string;
  [field: string]: unknown;
}
/** The push notifications that a phone receives. */
interface PushPreferences {
  /** A scheduled run has finished. */
  agent_schedule_result_enabled?: boolean;
}

const userPath = (userId: string): string => `/user-info/${encodeURIComponent(userId)}`;

export const getUserInfo = async <Record extends object = UserInfo>(
  userId: string,
  token?: string | null,
): Promise<ApiResult<Record>> => readBody(await callWith<Record>(token, userPath(userId)), wholeBody);

/** Sends only the changed fields. */
export const updateUserInfo = <Record = UserInfo>(
  fields: UserInfo,
  token?: string | null,
): Promise<ApiResult<Record>> =>
  sendChange('PATCH', userPath(fields.user_id), fields, 'repeatable', { token });

/** The caller reads afterwards whether the address is still bound. */
export const unbindEmail = async (
  userId: string,
  { email, otp }: { email: string; otp: string },
  token?: string | null,
): Promise<ApiResult<{ message: string }>> =>
  readBody(
    await sendChange<{ message?: string }>(
      'POST',
      `${userPath(userId)}/unbind-email`,
      { email, otp },
      'followed',
      { token },
    ),
    ({ message }) => ({ message: message || '邮箱解绑成功' }),
  );

export const activateInvitationCode = (
  code: string,
  token?: string | null,
): Promise<ApiResult<{ data?: unknown }>> =>
  sendChange('POST', '/invitation-code/activate', { code }, 'repeatable', { token });

export const getPushPreferences = async (): Promise<ApiResult<PushPreferences>> =>
  readBody(await apiCall<{ data?: PushPreferences }>('/push/preferences'), ({ data }) => data);

export const updatePushPreferences = (preferences: PushPreferences): Promise<ApiResult> =>
  sendChange('PUT', '/push/preferences', preferences, 'repeatable');
