import { isUserReadableText } from '@/core/errors/readable-text';
import { MEMBERSHIP_ENDED, REFUSAL_NOTICES, TOO_FEW_POINTS } from '@/core/errors/refused-codes';
import { parseJsonObject } from '@/platform/json-object';
import { textOrEmpty } from '@/platform/read-value';

/** Error codes for which a retry is pointless. What the last two mean is known only to the service. */
export const NON_RETRIABLE_SSE_ERROR_CODES: ReadonlySet<number> = new Set([
  TOO_FEW_POINTS,
  MEMBERSHIP_ENDED,
  21_003,
  21_004,
]);

interface Refusal {
  code: number | null;
  text: string;
}

/** Returns what the user reads below a refused message; undefined if the service has not said why. */
export const reasonOfRefusal = ({ code, text }: Refusal): string | undefined =>
  isUserReadableText(text) ? text : REFUSAL_NOTICES.get(code ?? undefined);

/** Reads the error that the service returns instead of a stream. */
export function readRefusal(responseText: string): Refusal {
  const body = parseJsonObject(responseText);
  const code = Number(body?.['code'] ?? Number.NaN);
  return {
    code: Number.isFinite(code) ? code : null,
    text:
      textOrEmpty(body?.['description']) || textOrEmpty(body?.['error']) || textOrEmpty(body?.['message']),
  };
}
