import { getUserInfo } from '../http/user-info';
import type { ApiResult } from '../http/api-result';
import { isLostOrRefused, resolveOutcome } from '../http/lost-response';
import type { AuthData } from '../session/auth-data';

/** Reads whether the service no longer accepts a session. Never affects the stored session. */
async function readSessionEnd({ userId, accessToken }: AuthData): Promise<ApiResult<boolean>> {
  const response = await getUserInfo(userId, accessToken);
  const hasEnded = [401, 403, 404].includes(response.status);
  return hasEnded || response.error === undefined ? { data: hasEnded, status: 200 } : response;
}

/** Whether the session has ended, as after its account was deleted or merged, although the service has reported an error. */
export async function hasEndedDespiteError(session: AuthData, response: ApiResult): Promise<boolean> {
  const outcome = await resolveOutcome<unknown, boolean>(
    response,
    () => readSessionEnd(session),
    (hasEnded) => hasEnded || undefined,
    isLostOrRefused,
  );
  return response.error !== undefined && outcome.error === undefined;
}
