import { callWith, jsonRequest, publicCall } from '../http/api-call';
import type { ApiResult } from '../http/api-result';
import { readBody, wholeBody } from '../http/read-response';
import type { AuthData } from '../session/auth-data';
import type { LoginSession } from './login-session';

/** For codes and sign-in, which need no session. */
export const postPublic = <Data>(path: string, body: object): Promise<ApiResult<Data>> =>
  publicCall(path, jsonRequest('POST', body));

/** Sends the given session's token, or the stored one. */
export const callWithSession = <Data>(
  path: string,
  body: object,
  session?: AuthData | null,
  method = 'POST',
): Promise<ApiResult<Data>> => callWith(session?.accessToken, path, jsonRequest(method, body));

/** Reads the session from a sign-in's response. `failed` is the error text if the service gives no reason. */
export const readSession = async (
  call: Promise<ApiResult<LoginSession>>,
  failed: string,
): Promise<ApiResult<LoginSession>> => readBody(await call, wholeBody, failed);
