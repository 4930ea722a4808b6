import { ERROR_COPY } from '@/core/errors/error-copy';
import type { FailedResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';

/** Returns the service's message, which contains rows and limits, or `fallback` if it is not meant for users. */
export function refusalText({ error, status }: FailedResult, fallback: string): string {
  if (status === 401) return ERROR_COPY.unauthorized;
  return error !== REFUSED && /[\u4e00-\u9fff]/.test(error) ? error.trim() : fallback;
}
