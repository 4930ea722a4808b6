import type { ApiResult } from '../http/api-result';
import { sendChange } from '../http/change';
import { readBody, wholeBody } from '../http/read-response';
import type { AuthData } from '../session/auth-data';
import type { LoginSession } from './login-session';

/** For codes and sign-in, which need no session. The screens decide what a lost response means. */
export const postPublic = <Data>(path: string, body: object): Promise<ApiResult<Data>> =>
  sendChange('POST', path, body, 'followed', { isPublic: true });

/** Sends the given session's token, or the stored one. */
export const callWithSession = <Data>(
  path: string,
  body: object,
  session?: AuthData | null,
  method: 'POST' | 'PATCH' = 'POST',
): Promise<ApiResult<Data>> => sendChange(method, path, body, 'followed', { token: session?.accessToken });

/** Reads the session from a sign-in's response. `failed` is the error text if the service gives no reason. */
export const readSession = async (
  call: Promise<ApiResult<LoginSession>>,
  failed: string,
): Promise<ApiResult<LoginSession>> => readBody(await call, wholeBody, failed);
