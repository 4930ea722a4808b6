import { callWith, jsonRequest, publicCall } from '../http/api-call';
import type { ApiResult } from '../http/api-result';
import { readBody, wholeBody } from '../http/read-response';
import type { AuthData } from '../session/auth-data';
import type { LoginSession } from './login-session';

/** Codes and sign-in: nobody needs to be signed in. */
export const postPublic = <Data>(path: string, body: object): Promise<ApiResult<Data>> =>
  publicCall(path, jsonRequest('POST', body));

/** With the session the caller hands in, else with the stored one. */
export const callWithSession = <Data>(
  path: string,
  body: object,
  session?: AuthData | null,
  method = 'POST',
): Promise<ApiResult<Data>> => callWith(session?.accessToken, path, jsonRequest(method, body));

/** The session that a sign-in gives; `failed` where the service names no reason. */
export const readSession = async (
  call: Promise<ApiResult<LoginSession>>,
  failed: string,
): Promise<ApiResult<LoginSession>> => readBody(await call, wholeBody, failed);
