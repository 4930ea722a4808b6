import type { ApiResult } from './api-result';
import type { Query } from './query';
import { sendRequest, type ServiceRequest } from './send-request';

export type ApiRequest = Pick<
  ServiceRequest,
  'timeoutMs' | 'headers' | 'priority' | 'signal' | 'target' | 'token' | 'isPublic' | 'isAnonymous'
>;

/**
 * Reads from the service. Never throws, and always ends after a timeout (`timeouts.ts`). Changes are sent by `sendChange`.
 *
 * @param path starts with "/" and may contain a query
 */
export const apiCall = <Data = unknown>(
  path: string,
  request: ApiRequest = {},
  query?: Query | null,
): Promise<ApiResult<Data>> => sendRequest<Data>(path, { ...request, query });
