import { getUserInfo } from '../http/account-calls';
import type { ApiResult } from '../http/api-result';
import type { AuthData } from '../session/auth-data';

/**
 * Reads whether the service no longer accepts a session, as after its account was deleted or merged into another. Never
 * affects the stored session.
 */
export async function readSessionEnd({ userId, accessToken }: AuthData): Promise<ApiResult<boolean>> {
  const response = await getUserInfo(userId, accessToken);
  const hasEnded = [401, 403, 404].includes(response.status);
  return hasEnded || response.error === undefined ? { data: hasEnded, status: 200 } : response;
}
