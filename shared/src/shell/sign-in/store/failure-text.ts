import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';

/** What the service said, or what went wrong on the way, in the user's words. */
export function failureText(failure: FailedResult, fallback: string): string {
  // Whoever is only signing in has no session that could have been lost.
  if (failure.status === 401) return failure.error;
  const { kind, message } = toUserMessage(failure);
  return kind === 'unknown' ? fallback : message || fallback;
}
