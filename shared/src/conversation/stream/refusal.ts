import { parseJsonObject } from '@/platform/json-object';
import { textOf } from '@/platform/text-of';

/** What the service says in place of a stream. */
export interface Refusal {
  code: number | null;
  text: string;
}

const TOO_FEW_POINTS = 40_001;
const MEMBERSHIP_ENDED = 40_002;
/** Asking again gives the same answer. */
export const NON_RETRIABLE_SSE_ERROR_CODES: ReadonlySet<number> = new Set([
  TOO_FEW_POINTS,
  MEMBERSHIP_ENDED,
  21_003,
  21_004,
]);
/** What to say when the service gives no readable reason; other codes are not worth a notice. */
export const REFUSAL_NOTICES = new Map([
  [TOO_FEW_POINTS, '小鱼干不足，请充值'],
  [MEMBERSHIP_ENDED, '会员已过期，请开通会员后继续使用'],
]);

export function readRefusal(answer: string): Refusal {
  const body = parseJsonObject(answer);
  const code = Number(body?.['code'] ?? Number.NaN);
  return {
    code: Number.isFinite(code) ? code : null,
    text: textOf(body?.['description']) || textOf(body?.['error']) || textOf(body?.['message']),
  };
}
