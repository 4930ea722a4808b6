import { isUserReadableText, toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';

/** The failure as a sentence for the user. For a conflict (409) it is the service's own text. */
export function failureText(failure: FailedResult | null, fallback: string): string {
  if (!failure) return fallback;
  const { error, ...withoutText } = failure;
  if (failure.status === 409) return error !== REFUSED && isUserReadableText(error) ? error : fallback;
  return toUserMessage(error === REFUSED ? withoutText : failure, { fallback }).message;
}
