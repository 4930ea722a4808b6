import { isUserReadableText, toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';

/** Why something came to nothing, for the user. What stands in its way is told in the service's own words. */
export function failureText(failure: FailedResult, fallback: string): string {
  const { error, ...untold } = failure;
  if (failure.status === 409) return error !== REFUSED && isUserReadableText(error) ? error : fallback;
  return toUserMessage(error === REFUSED ? untold : failure, { fallback }).message;
}
