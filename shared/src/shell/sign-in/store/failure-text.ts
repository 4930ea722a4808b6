import { toUserMessage } from '@/core/errors';

/** What the service said, or what went wrong on the way, in the user's words. */
export function failureText(result: unknown, fallback: string): string {
  const { kind, message } = toUserMessage(result);
  return kind === 'unknown' ? fallback : message || fallback;
}
