import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { toUserMessage } from '@/core/errors';
import { getUserInfo, type ApiResult, type FailedResult } from '@/core/http';
import { isLostOrRefused, resolveOutcome } from '@/core/http/lost-response';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { UserInfo } from '@/navigation/types';

/** The stores that changes to an account need: session and user record. */
export interface AccountAccess {
  auth: StoreApi<AuthContextValue>;
  navigationStore: StoreApi<NavigationContextValue>;
}
export type AddressKind = 'email' | 'phone';

/** Reads the current user record. Never affects the session, even on a 401. */
function readAccount({ auth }: Pick<AccountAccess, 'auth'>): Promise<ApiResult<UserInfo>> {
  const { userId = '', accessToken } = auth.getState().authData ?? {};
  return getUserInfo<UserInfo>(userId, accessToken);
}

/** Whether a change was applied. After an error, the user record decides. */
export async function isApplied(
  response: ApiResult,
  access: Pick<AccountAccess, 'auth'>,
  hasChange: (user: UserInfo) => boolean,
): Promise<boolean> {
  const outcome = await resolveOutcome(
    response,
    () => readAccount(access),
    (user) => hasChange(user) || undefined,
    isLostOrRefused,
  );
  return outcome.error === undefined;
}

/** Returns why a change failed. A rejected code can be a 401, which elsewhere means a lost session. */
export const failureText = (response: FailedResult, fallback: string): string =>
  response.status === 401 ? fallback : toUserMessage(response, { fallback }).message;

/** Shows why a change failed. */
export function showFailure(response: ApiResult, fallback: string): void {
  if (response.status === 401) showGlobalToast(fallback, 'error');
  else showGlobalErrorNotice(response, { fallback });
}
