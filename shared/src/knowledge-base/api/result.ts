import { trimmedText } from '@/platform/read-value';
import { isRecord } from '@/platform/is-record';
import type { ApiResult, FailedResult, GoodResult } from '@/core/http';
import { REFUSED } from '@/core/http/api-result';
import { withKnowledgeBaseOwner } from './owner-scope';

/**
 * Hides `data`, the response's body, from screens, which read `details`. It still exists at run time, because
 * `toUserMessage` needs it.
 */
export interface KbFailure extends Omit<FailedResult, 'data'> {
  success: false;
  /** The reason as a word, such as "NOT_FOUND"; `errorCode` is the numeric code. */
  reason?: string | undefined;
  details?: Record<string, unknown> | undefined;
  /** Status 409: another change was made first, or is running. */
  conflict: boolean;
  /** The connection failed: no response arrived, and the service may have received the request. */
  networkError: boolean;
}
/** An `ApiResult` with the details by which the knowledge base's screens choose their texts. */
export type KbApiResult<Data = unknown> = (GoodResult<Data> & { success: true }) | KbFailure;

type Fields = Record<string, unknown>;
export const recordOrUndefined = (value: unknown): Fields | undefined =>
  isRecord(value) ? value : undefined;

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
const isKbNetworkErrorText = (text: string | undefined): boolean =>
  NETWORK_ERRORS.some((phrase) => text?.toLowerCase().includes(phrase));

/** Returns the payload, which is in `data` or is the body itself. */
const unwrapBody = (body: unknown): unknown => {
  const data = recordOrUndefined(body)?.['data'];
  return data === undefined ? body : data;
};

/**
 * Converts a response to a result.
 *
 * @param accepted the statuses that mean success
 * @param read converts the payload; undefined makes the response a failure
 */
export function toKbResult<Data>(
  response: ApiResult,
  accepted: readonly number[],
  read: (data: unknown) => Data | undefined,
): KbApiResult<Data> {
  const { data: body, status } = response;
  const data = response.error === undefined && accepted.includes(status) ? read(unwrapBody(body)) : undefined;
  if (data !== undefined) return { success: true, status, data };

  const error = response.error ?? REFUSED;
  const fields = recordOrUndefined(body);
  const details = recordOrUndefined(fields?.['details']);
  const code = fields?.['code'];
  const reason = [code, details?.['reason'], fields?.['reason']].map(trimmedText).find(Boolean);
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

/** A failure without a response of the service, such as a request that was not sent. */
export const notSent = ({ error, status }: Pick<FailedResult, 'error' | 'status'>): KbFailure => ({
  success: false,
  error,
  status,
  conflict: false,
  networkError: false,
});

/** Converts the result of `sendChange`, which does not come from the service if the change was found or not sent. */
export const changed = <Data>(response: ApiResult<Data>): KbApiResult<Data> => {
  if (response.error === undefined) return { ...response, success: true };
  return 'success' in response ? (response as KbFailure) : notSent(response);
};

/** Options of `sendChange` that read the response as `toKbResult` does. */
export const asKbResult = <Data>(accepted: readonly number[], read: (data: unknown) => Data | undefined) => ({
  query: withKnowledgeBaseOwner(),
  parse: (response: ApiResult) => toKbResult(response, accepted, read),
});
