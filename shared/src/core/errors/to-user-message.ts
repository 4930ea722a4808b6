import { READONLY_TOAST, VIEW_SESSION_READONLY } from '../session/handoff-reply';
import { REFUSED } from '../http/api-result';
import { classify } from './classify';
import { ERROR_COPY, RETRYABLE_KINDS, SILENT_KINDS, type ErrorKind } from './error-copy';
import { normalize } from './normalize';
import { isUserReadableText } from './readable-text';
import { REFUSAL_NOTICES } from './refused-codes';

interface UserMessage {
  kind: ErrorKind;
  /** Empty for a cancelled request. */
  message: string;
  retryable: boolean;
  /** Must not be shown: the user cancelled, or the login gate already reports it. */
  silent: boolean;
  code?: number;
  status?: number;
}

/** For these kinds the service's reason is more specific: a name that is taken is more than a "conflict". */
const TOO_GENERAL: ReadonlySet<ErrorKind> = new Set(['not_found', 'conflict', 'rate_limited']);

const RETRY_HINT_PATTERN = /重试|稍后|再试|重新|登录|充值|开通|续费|联系客服|检查网络|刷新/;

function withRetryHint(fallback = ''): string {
  const text = fallback.trim();
  if (!text) return ERROR_COPY.unknown;
  return RETRY_HINT_PATTERN.test(text) ? text : `${text}，请稍后重试`;
}

/** Returns a Chinese sentence for any error. Never throws. */
export function toUserMessage(error: unknown, options: { fallback?: string } = {}): UserMessage {
  const normalized = normalize(error);
  const kind = classify(normalized);
  const sentence = (): string => {
    if (kind === 'cancelled') return '';
    // The same text as `notifyViewSessionReadonly`: only one notice is visible at a time, and the last one
    // stays.
    if (normalized.code === VIEW_SESSION_READONLY) return READONLY_TOAST;
    const reasons = normalized.candidates.filter(isUserReadableText);
    // Some responses give the reason in another field than `error`.
    const reason = reasons.find((text) => text !== REFUSED);
    const known = REFUSAL_NOTICES.get(normalized.code);
    if (known) return reason ?? known;
    if (kind === 'business') return reason ?? REFUSED;
    if (reason && TOO_GENERAL.has(kind)) return reason;
    return kind === 'unknown' ? withRetryHint(options.fallback) : ERROR_COPY[kind];
  };
  return {
    kind,
    message: sentence(),
    retryable: RETRYABLE_KINDS.has(kind),
    silent: SILENT_KINDS.has(kind),
    code: normalized.code,
    status: normalized.status,
  };
}

/** Returns only the sentence, for a response body or a text. */
export const formatOpsApiError = (error: unknown, fallback?: string): string =>
  toUserMessage(typeof error === 'string' ? { error } : error, { fallback }).message;

/** Returns the reason for a failure, to be used within a longer message. Never empty. */
export const reasonOf = (failure: unknown, fallback: string): string =>
  toUserMessage(failure, { fallback }).message || fallback;
