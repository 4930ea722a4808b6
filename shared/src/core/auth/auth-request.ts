import { apiCall, jsonRequest } from '../http/api-call';
import type { ApiResult } from '../http/api-result';
import type { AuthData } from '../session/auth-data';
import type { LoginSession } from './login-session';

export interface AuthFailure {
  success: false;
  error: string;
  errorCode?: string;
}
export interface AuthUser {
  id: string;
  email: string;
  phone?: string;
}
export type AuthLoginResult = { success: true; user: AuthUser; authData: LoginSession } | AuthFailure;
export type AuthOutcome<Fields extends object = object> = ({ success: true } & Fields) | AuthFailure;

/** Codes, sign-in and account deletion: nobody needs to be signed in. */
export const publicCall = <Data>(
  path: string,
  body: object,
  method = 'POST',
): Promise<ApiResult<Data | null>> =>
  apiCall(path, jsonRequest(method, body), undefined, 'web', false, undefined, true);

/** With the session the caller hands in, else with the stored one. */
export const boundCall = <Data>(
  path: string,
  body: object,
  session?: AuthData | null,
  method = 'POST',
): Promise<ApiResult<Data | null>> =>
  apiCall(path, jsonRequest(method, body), undefined, 'web', false, session?.accessToken);

export const failure = ({ error }: ApiResult, fallback: string, errorCode?: string): AuthFailure => ({
  success: false,
  error: error || fallback,
  ...(errorCode === undefined ? {} : { errorCode }),
});

export const plainOutcome = (result: ApiResult, fallback: string): AuthOutcome =>
  result.error ? failure(result, fallback) : { success: true };

/** A sign-in: whom it was for, as the caller knows it, and the session. */
export function loginResult(
  result: ApiResult<LoginSession | null>,
  fallback: string,
  who: (session: LoginSession) => Omit<AuthUser, 'id'>,
): AuthLoginResult {
  const { data, error } = result;
  if (error || !data) return failure(result, fallback, error || 'unknown_error');
  return { success: true, user: { id: data.user_id, ...who(data) }, authData: data };
}
