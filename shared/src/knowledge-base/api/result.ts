import { trimmedText } from '@/platform/text-of';
import { isRecord } from '@/platform/is-record';
import type { ApiResult, FailedResult, GoodResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';

/** The body that came with it is for `toUserMessage`; screens read `details`. */
export interface KbFailure extends Omit<FailedResult, 'data'> {
  success: false;
  /** The service's word for why, where it has one besides its number. */
  reason?: string | undefined;
  details?: Record<string, unknown> | undefined;
  conflict: boolean;
  /** The request has reached nobody. */
  networkError: boolean;
}
/** An `ApiResult` that also tells what the screens of a knowledge base choose their words by. */
export type KbApiResult<Data = unknown> = (GoodResult<Data> & { success: true }) | KbFailure;

type Fields = Record<string, unknown>;
export const recordOf = (value: unknown): Fields | undefined => (isRecord(value) ? value : undefined);

const NETWORK_ERRORS = [
  'failed to fetch',
  'load failed',
  'networkerror',
  'network error',
  'network request failed',
  'fetch failed',
  'timeout',
  'timed out',
  'econnrefused',
  'connection refused',
];
export const isKbNetworkErrorText = (text: string | undefined): boolean =>
  NETWORK_ERRORS.some((sign) => text?.toLowerCase().includes(sign));

/** What was asked for stands in `data`, or is the body itself. */
const unwrapped = (body: unknown): unknown => {
  const data = recordOf(body)?.['data'];
  return data === undefined ? body : data;
};

/**
 * @param accepted the statuses that mean success
 * @param read brings what came into shape; where it finds nothing the answer counts as a failure
 */
export function kbResult<Data>(
  answer: ApiResult,
  accepted: readonly number[],
  read: (data: unknown) => Data | undefined,
): KbApiResult<Data> {
  const { data: body, status } = answer;
  const data = answer.error === undefined && accepted.includes(status) ? read(unwrapped(body)) : undefined;
  if (data !== undefined) return { success: true, status, data };

  const error = answer.error ?? REFUSED;
  const given = recordOf(body);
  const details = recordOf(given?.['details']);
  const code = given?.['code'];
  const reason = [code, details?.['reason'], given?.['reason']].map(trimmedText).find(Boolean);
  const failure: KbFailure & FailedResult = {
    success: false,
    error,
    status,
    data: body,
    errorCode: typeof code === 'number' ? code : undefined,
    reason,
    details,
    conflict: status === 409,
    networkError: body === undefined && isKbNetworkErrorText(error),
  };
  return failure;
}
