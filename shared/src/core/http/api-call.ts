import type { ApiResult } from './api-result';
import type { RequestTarget } from './base-addresses';
import type { Query } from './query';
import { requestFromService, type ServiceRequest } from './send-request';

export interface ApiRequest extends Pick<
  ServiceRequest,
  'timeoutMs' | 'isAnonymous' | 'headers' | 'priority' | 'signal'
> {
  /** Changes are sent by `sendChange`. */
  method?: never;
  body?: never;
}

/**
 * Reads from the service. Never throws, and always ends after a timeout (`timeouts.ts`). `sendChange` sends everything else.
 *
 * @param path starts with "/" and may contain a query
 * @param noBody only the status matters
 * @param token is sent instead of the stored one; a 401 then does not end the stored session
 * @param isPublic for public endpoints: needs no session, and a 401 does not end the stored one
 */
export function apiCall<Data = unknown>(
  path: string,
  init: ApiRequest = {},
  query?: Query | null,
  target?: RequestTarget,
  noBody = false,
  token?: string | null,
  isPublic = false,
): Promise<ApiResult<Data>> {
  return requestFromService<Data>(path, { ...init, query, target, noBody, token, isPublic });
}

/** Calls a public endpoint: needs no session, and a 401 does not end the stored one. */
export const publicCall = <Data = unknown>(
  path: string,
  init?: ApiRequest,
  query?: Query | null,
): Promise<ApiResult<Data>> => apiCall<Data>(path, init, query, 'web', false, null, true);

/** Calls the service with the given token, or with the stored session. */
export const callWith = <Data = unknown>(
  token: string | null | undefined,
  path: string,
  init?: ApiRequest,
): Promise<ApiResult<Data>> => apiCall<Data>(path, init, undefined, 'web', false, token);
