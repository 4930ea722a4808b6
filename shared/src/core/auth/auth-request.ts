import { apiCall, jsonRequest } from '../http/api-call';
import type { ApiResult } from '../http/api-result';
import { readBody, wholeBody } from '../http/read-answer';
import type { AuthData } from '../session/auth-data';
import type { LoginSession } from './login-session';

/** Codes, sign-in and account deletion: nobody needs to be signed in. */
export const publicCall = <Data>(path: string, body: object, method = 'POST'): Promise<ApiResult<Data>> =>
  apiCall(path, jsonRequest(method, body), undefined, 'web', false, undefined, true);

/** With the session the caller hands in, else with the stored one. */
export const boundCall = <Data>(
  path: string,
  body: object,
  session?: AuthData | null,
  method = 'POST',
): Promise<ApiResult<Data>> =>
  apiCall(path, jsonRequest(method, body), undefined, 'web', false, session?.accessToken);

/** The session that a sign-in gives; `failed` where the service names no reason. */
export const readSession = async (
  call: Promise<ApiResult<LoginSession>>,
  failed: string,
): Promise<ApiResult<LoginSession>> => readBody(await call, wholeBody, failed);
