import type { ApiResult } from '@/core/http';

export interface Coded<Data> {
  code?: number;
  message?: string;
  data?: Data | null;
}

/** Some of these answers carry the refusal in a code of their own, under a status that says all is well. */
export function readCoded<Data>(answer: ApiResult<Coded<Data>>, fallback: string): ApiResult<Data | null> {
  if (answer.error !== undefined) return answer;
  const { code, message, data = null } = answer.data ?? {};
  // 204: deleted before, which has nothing to say.
  if (code === 200 || answer.status === 204) return { data, status: answer.status };
  return { error: message || fallback, status: answer.status, errorCode: code };
}
