import { pauseInSession } from '../session/current-session';
import type { ApiResult, FailedResult } from './api-result';
import { withWaitingNotice } from './waiting-notice';

/** The status of a gateway that has given up while the service may still be at work. */
export const GATEWAY_TIMEOUT = 504;
/** The result of a request can still appear this long after a 504. */
export const LATE_MS = 30_000;
export const LATE_CHECK_MS = 3000;

/** Request timeout, too early, too many requests: the service has not processed the request. */
export const TOO_BUSY: readonly number[] = [408, 425, 429];

type Outcome = Pick<FailedResult, 'status' | 'errorCode'> & { error?: string | undefined };

/** Whether the server failed or did not respond. A missing response has status 500; some `api.ts` functions change it to 0. */
export const isServerFailure = ({ error, status }: Outcome): boolean =>
  error !== undefined && (status >= 500 || status === 0);

/**
 * Whether the service may have processed this request although there is an error: no response has arrived, or one that reports
 * success without the expected data.
 */
export const isResponseLost = (response: Outcome): boolean =>
  isServerFailure(response) ||
  (response.error !== undefined && response.status < 300 && response.errorCode === undefined);

/** Whether another attempt would be refused too. */
export const isPermanentRefusal = (status: number): boolean =>
  status >= 400 && status < 500 && status !== 401 && !TOO_BUSY.includes(status);

/**
 * Whether this request or an earlier one with the same token may have been processed. A lost session and a busy service say nothing
 * about earlier attempts.
 */
export const isOutcomeUnknown = (response: Outcome): boolean =>
  isResponseLost(response) ||
  (response.error !== undefined && (response.status === 401 || TOO_BUSY.includes(response.status)));

/**
 * For changes that are possible only once: whether it may have been made although there is an error. Includes refusals, because
 * browsers repeat a request whose connection breaks, and the repetition is refused if the first attempt has succeeded.
 */
export const isLostOrRefused = ({ error, status }: Outcome): boolean => error !== undefined && status !== 401;

/** Treats 404 as a successful deletion: another window or an earlier attempt has deleted the record. */
export const missingAsDeleted = (response: ApiResult): ApiResult =>
  response.status === 404 ? { data: undefined, status: 204 } : response;

/** A broken connection rarely returns at once. */
export const RETRY_DELAYS_MS = [1000, 2000, 3000];

/** Reads with retries for as long as connections usually stay broken. `read` may also send a change that can be made twice. */
export async function readWithRetries<Data>(read: () => Promise<ApiResult<Data>>): Promise<ApiResult<Data>> {
  let current = await read();
  for (const delay of RETRY_DELAYS_MS) {
    if (!isServerFailure(current)) break;
    await pauseInSession(delay);
    current = await read();
  }
  return current;
}

/** What became of a change; `missing`: the last answer did not contain it. */
type Search<Data> = { state: 'found'; result: Data } | { state: 'missing' | 'unknown'; result?: undefined };

/**
 * Looks for the result of a change every few seconds, and a last time when it can no longer appear.
 * @param waitMs how long it can appear; 0 to look only once
 * @param isSettled whether it is known by now that it cannot appear any more
 */
export function awaitResult<Data, State>(
  read: () => Promise<ApiResult<State>>,
  find: (current: State) => Data | undefined,
  waitMs: number,
  isSettled = () => false,
): Promise<Search<Data>> {
  let isOver = waitMs === 0;
  const end = pauseInSession(waitMs).then(() => void (isOver = true));
  // Counted from the end, so that there is time for a last look even if the device has slept until then.
  const endOfLastLook = end.then(() => pauseInSession(Math.max(LATE_CHECK_MS, LATE_MS - waitMs)));
  return withWaitingNotice(async () => {
    /** When the next answer is due if it takes as long as the previous one. */
    let dueAt = 0;
    for (;;) {
      const isLast = isOver || isSettled();
      const startedAt = performance.now();
      const current = await Promise.race([readWithRetries(read), endOfLastLook]);
      const now = performance.now();
      // If it is not due yet, the service is only slow, and the previous answer counts.
      if (!current) return { state: now < dueAt ? 'missing' : 'unknown' };
      const result = current.error === undefined ? find(current.data) : undefined;
      if (result !== undefined) return { state: 'found', result };
      // A refusal such as 404 is an answer too.
      const state = isOutcomeUnknown(current) ? 'unknown' : 'missing';
      // Without a session, each reading would ask the user to sign in.
      if (isLast || current.status === 401) return { state };
      dueAt = state === 'missing' ? now + LATE_CHECK_MS + (now - startedAt) : 0;
      await Promise.race([pauseInSession(LATE_CHECK_MS), end]);
    }
  });
}

/**
 * Determines the outcome of a change. If the response was lost, `find` looks for the change in the current state: sending it again
 * could create a duplicate, be refused as taken or cost points twice. After a 504 it keeps looking, since the service may still be
 * at work.
 * @param mayHaveSucceeded can also select refusals, as `isLostOrRefused` does
 */
export async function resolveOutcome<Data, State>(
  response: ApiResult<Data>,
  read: () => Promise<ApiResult<State>>,
  find: (current: State) => Data | undefined,
  mayHaveSucceeded: (response: Outcome) => boolean = isResponseLost,
): Promise<ApiResult<Data>> {
  if (!mayHaveSucceeded(response)) return response;
  const { result } = await awaitResult(read, find, response.status === GATEWAY_TIMEOUT ? LATE_MS : 0);
  return result === undefined ? response : { data: result, status: 200 };
}
