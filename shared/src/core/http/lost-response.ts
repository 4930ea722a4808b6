import { pauseInSession } from '../session/current-session';
import type { ApiResult, FailedResult } from './api-result';

/** The status of a gateway that has given up while the service may still be at work. */
export const GATEWAY_TIMEOUT = 504;
/** The result of a request can still appear this long after a 504. */
export const LATE_MS = 30_000;
export const LATE_CHECK_MS = 3000;

type Outcome = Pick<FailedResult, 'status' | 'errorCode'> & { error?: string | undefined };

/**
 * Whether the server failed or did not respond. `apiCall` reports a missing response as status 500, some calls about
 * prospects as 0.
 */
export const isServerFailure = ({ error, status }: Outcome): boolean =>
  error !== undefined && (status >= 500 || status === 0);

/** Whether no response of the service has arrived. */
export const isUnanswered = ({ status, data }: ApiResult): boolean =>
  status === GATEWAY_TIMEOUT || (status === 500 && data === undefined);

/**
 * Whether the service may have processed this request although it returned an error: the response did not arrive, or
 * it reports success without the expected data.
 */
export const isResponseLost = (response: Outcome): boolean =>
  isServerFailure(response) ||
  (response.error !== undefined && response.status < 300 && response.errorCode === undefined);

/**
 * Whether a change that can be made only once may have been made although the service returned an error. Includes
 * refusals: browsers repeat a request whose connection breaks, and the repetition is refused if the first attempt has
 * succeeded.
 */
export const isLostOrRefused = ({ error, status }: Outcome): boolean => error !== undefined && status !== 401;

/** Whether another attempt would be refused too. A missing session, timeouts and overload are temporary. */
export const isPermanentRefusal = (status: number): boolean =>
  status >= 400 && status < 500 && ![401, 408, 425, 429].includes(status);

/**
 * For requests that are repeated with the same idempotency key: whether this or an earlier attempt may have been
 * processed, so that the key must be kept. Includes temporary refusals, such as "too many requests", because they say
 * nothing about earlier attempts.
 */
export const isOutcomeUnknown = (response: Outcome): boolean =>
  isResponseLost(response) ||
  (response.error !== undefined && response.status >= 400 && !isPermanentRefusal(response.status));

/** Treats 404 as a successful deletion, since another window may have deleted the record first. */
export const missingAsDeleted = (response: ApiResult): ApiResult =>
  response.status === 404 ? { data: undefined, status: 204 } : response;

/** A broken connection rarely returns at once. */
export const RETRY_DELAYS_MS = [1000, 2000, 3000];

/** Reads the result of a change, with retries for as long as connections usually stay broken. */
export async function readWithRetries<Data>(read: () => Promise<ApiResult<Data>>): Promise<ApiResult<Data>> {
  let current = await read();
  for (const delay of RETRY_DELAYS_MS) {
    if (!isServerFailure(current)) break;
    await pauseInSession(delay);
    current = await read();
  }
  return current;
}

/** Looks for the result of a change for as long as it can still appear. */
export async function awaitResult<Data, State>(
  read: () => Promise<ApiResult<State>>,
  find: (current: State) => Data | undefined,
  waitMs: number,
): Promise<Data | undefined> {
  for (let waited = 0; ; waited += LATE_CHECK_MS) {
    const current = await readWithRetries(read);
    const found = current.error === undefined ? find(current.data) : undefined;
    if (found !== undefined || waited >= waitMs) return found;
    await pauseInSession(LATE_CHECK_MS);
  }
}

/**
 * Determines the outcome of a change. If the response was lost, reads the current state and lets `find` look
 * for the change: sending it again could create a duplicate, be rejected as taken or cost points twice. After a 504, when the
 * service may still be at work, it keeps looking for half a minute.
 * `mayHaveSucceeded` can also select refusals, such as `isLostOrRefused` does.
 */
export async function resolveOutcome<Data, State>(
  response: ApiResult<Data>,
  read: () => Promise<ApiResult<State>>,
  find: (current: State) => Data | undefined,
  mayHaveSucceeded: (response: Outcome) => boolean = isResponseLost,
): Promise<ApiResult<Data>> {
  if (!mayHaveSucceeded(response)) return response;
  const found = await awaitResult(read, find, response.status === GATEWAY_TIMEOUT ? LATE_MS : 0);
  return found === undefined ? response : { data: found, status: 200 };
}
