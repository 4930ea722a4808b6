import type { ApiResult } from '@/core/http';

/** The body of some responses. Errors can have a code here, under a successful HTTP status. */
export interface Envelope<Data> {
  code?: number;
  message?: string;
  data?: Data | null;
}

/** Returns the data of an envelope, or its error. */
export function readEnvelope<Data>(
  response: ApiResult<Envelope<Data>>,
  fallback: string,
): ApiResult<Data | null> {
  if (response.error !== undefined) return response;
  const { code, message, data = null } = response.data ?? {};
  // 204: already deleted, without a body.
  if (code === 200 || response.status === 204) return { data, status: response.status };
  return { error: message || fallback, status: response.status, errorCode: code };
}
