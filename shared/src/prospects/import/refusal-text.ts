import { ERROR_COPY } from '@/core/errors/error-copy';
import type { FailedResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';

/** The service's own words, which name rows and limits; what did not work, where it has none for users. */
export function refusalText({ error, status }: FailedResult, otherwise: string): string {
  if (status === 401) return ERROR_COPY.unauthorized;
  return error !== REFUSED && /[\u4e00-\u9fff]/.test(error) ? error.trim() : otherwise;
}
