import type { ApiResult } from '@/core/http';

export interface Coded<Data> {
  code?: number;
  message?: string;
  data?: Data | null;
}

/** Reads responses that report errors in their own code, under a successful HTTP status. */
export function readCoded<Data>(response: ApiResult<Coded<Data>>, fallback: string): ApiResult<Data | null> {
  if (response.error !== undefined) return response;
  const { code, message, data = null } = response.data ?? {};
  // 204: already deleted, without a body.
  if (code === 200 || response.status === 204) return { data, status: response.status };
  return { error: message || fallback, status: response.status, errorCode: code };
}
