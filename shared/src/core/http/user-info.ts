import { apiCall } from './api-call';
import type { ApiResult } from './api-result';
import { sendChange } from './change';
import { readBody, wholeBody } from './read-response';

/** The signed-in user's record; fields vary. */
export interface UserInfo {
  user_id: string;
  [field: string]: unknown;
}

const userPath = (userId: string): string => `/user-info/${encodeURIComponent(userId)}`;

/** @param token is sent instead of the stored one, which a 401 then does not end */
export const getUserInfo = async <User extends object = UserInfo>(
  userId: string,
  token?: string | null,
): Promise<ApiResult<User>> => readBody(await apiCall<User>(userPath(userId), { token }), wholeBody);

/** Sends only the changed fields. */
export const updateUserInfo = (fields: UserInfo, token?: string | null): Promise<ApiResult> =>
  sendChange('PATCH', userPath(fields.user_id), fields, 'repeatable', { token });
