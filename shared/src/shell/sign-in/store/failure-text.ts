import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';

/** The text that shows the user why a request failed. */
export function failureText(failure: FailedResult, fallback: string): string {
  // During a sign-in 401 does not mean that the session has expired.
  if (failure.status === 401) return failure.error;
  const { kind, message } = toUserMessage(failure);
  return kind === 'unknown' ? fallback : message || fallback;
}
