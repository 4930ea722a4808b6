import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { getUserInfo, type ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { UserInfo } from '@/navigation/types';

/** What the changes to an account stand on: its session and its record. */
export interface AccountAccess {
  auth: StoreApi<AuthContextValue>;
  shell: StoreApi<NavigationContextValue>;
}
export type AddressKind = 'email' | 'phone';

/** The record as the service has it now. Whatever comes back, the session in force is left alone. */
export function readAccount({ auth }: Pick<AccountAccess, 'auth'>): Promise<ApiResult<UserInfo>> {
  const { userId = '', accessToken } = auth.getState().authData ?? {};
  return getUserInfo<UserInfo>(userId, accessToken);
}

/** Whether a change was made: where the answer got lost, the user's record tells. */
export async function isDone(
  answer: ApiResult,
  access: Pick<AccountAccess, 'auth'>,
  shows: (user: UserInfo) => boolean,
): Promise<boolean> {
  const outcome = await resolveOutcome(
    answer,
    () => readAccount(access),
    (user) => shows(user) || undefined,
  );
  return outcome.error === undefined;
}

/** A refused code can come as 401, which elsewhere is a lost session, told by the login gate. */
export function tellRefusal(answer: ApiResult, fallback: string): void {
  if (answer.status === 401) showGlobalToast(fallback, 'error');
  else showGlobalErrorNotice(answer, { fallback });
}
