import { READONLY_TOAST, VIEW_SESSION_READONLY } from '../session/handoff-reply';
import { REFUSED } from '../http/api-result';
import { classify } from './classify';
import { ERROR_COPY, RETRYABLE_KINDS, SILENT_KINDS, type ErrorKind } from './error-copy';
import { normalize } from './normalize';
import { isUserReadableText } from './readable-text';
import { REFUSAL_NOTICES } from './refused-codes';

export interface UserMessage {
  kind: ErrorKind;
  /** Empty for a cancelled request. */
  message: string;
  retryable: boolean;
  /** Not to be shown: the user did it, or the login gate already says so. */
  silent: boolean;
  code?: number;
  status?: number;
}

/** Their own sentences would report a name that is taken, say, as a conflict: what the service says tells more. */
const TOO_GENERAL: ReadonlySet<ErrorKind> = new Set(['not_found', 'conflict', 'rate_limited']);

const RETRY_HINT_PATTERN = /重试|稍后|再试|重新|登录|充值|开通|续费|联系客服|检查网络|刷新/;

function withRetryHint(fallback = ''): string {
  const text = fallback.trim();
  if (!text) return ERROR_COPY.unknown;
  return RETRY_HINT_PATTERN.test(text) ? text : `${text}，请稍后重试`;
}

/** One Chinese sentence for any failure. Never fails itself. */
export function toUserMessage(error: unknown, options: { fallback?: string } = {}): UserMessage {
  const normalized = normalize(error);
  const kind = classify(normalized);
  const sentence = (): string => {
    if (kind === 'cancelled') return '';
    // As the notice of every such refusal says it: only one notice stands at a time, and the last one stays.
    if (normalized.code === VIEW_SESSION_READONLY) return READONLY_TOAST;
    const reasons = normalized.candidates.filter(isUserReadableText);
    // Some answers say why under another name than `error`.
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

/** The sentence alone, for a response body or a bare text. */
export const formatOpsApiError = (error: unknown, fallback?: string): string =>
  toUserMessage(typeof error === 'string' ? { error } : error, { fallback }).message;

/** Why something came to nothing, for a notice that says more than that. Never empty. */
export const reasonOf = (failure: unknown, fallback: string): string =>
  toUserMessage(failure, { fallback }).message || fallback;
