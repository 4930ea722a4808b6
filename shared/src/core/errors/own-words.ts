import { REFUSED, type ApiResult } from '../http/api-result';
import { isUserReadableText } from './readable-text';
import { toUserMessage } from './to-user-message';

/** By these alone a refusal would be reported as deleted content, a conflict or haste. */
const TOO_GENERAL: readonly number[] = [404, 409, 429];

/**
 * For requests that are refused for a reason of their own, which only the service's sentence tells: a number is taken, a
 * code unknown. Any other failure stays as it is.
 */
export const inOwnWords = (answer: ApiResult): ApiResult | { error: string } => {
  const { error, status } = answer;
  return TOO_GENERAL.includes(status) && error !== REFUSED && isUserReadableText(error) ? { error } : answer;
};

/** Why such a request came to nothing, for a notice that says more than that. Never empty. */
export const reasonOf = (answer: ApiResult, fallback: string): string =>
  toUserMessage(inOwnWords(answer), { fallback }).message || fallback;
