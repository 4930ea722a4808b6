import { pauseInSession } from '../session/current-session';
import type { ApiResult } from './api-result';
import { GATEWAY_TIMEOUT } from './lost-response';

/** Decides whether a request is sent again. An attempt throws if its response is lost. */
export type RetryPolicy = <Data>(
  attempt: () => Promise<ApiResult<Data>>,
  timeout: AbortSignal,
) => Promise<ApiResult<Data>>;

/** Request timeout, too early, too many requests. */
const TOO_BUSY = [408, 425, 429];

/** Sends a request again after an error. */
async function repeat<Data>(
  attempt: () => Promise<ApiResult<Data>>,
  error: unknown,
): Promise<ApiResult<Data>> {
  const again = await attempt();
  // The service did not process this attempt, so the outcome of the first one is still unknown.
  if (TOO_BUSY.includes(again.status)) throw error;
  return again;
}

/** Sends a request again if its response is lost. */
export const repeatIfLost: RetryPolicy = (attempt, timeout) =>
  attempt().catch((error: unknown) => {
    if (timeout.aborted) throw error;
    return repeat(attempt, error);
  });

/** A broken connection rarely returns at once. */
const RETRY_AFTER_MS = 1000;
/** Half a minute in all, as long as the result of a request can still appear after a 504. */
const LATE_DELAYS_MS = [0, 3000, 9000, 18_000];

/** Like `repeatIfLost`, but also retries after a pause, and while a gateway reports a timeout (504). */
export const repeatUntilAnswered: RetryPolicy = async (attempt, timeout) => {
  let response = await repeatIfLost(attempt, timeout).catch(async (error: unknown) => {
    if (timeout.aborted || !navigator.onLine) throw error;
    await pauseInSession(RETRY_AFTER_MS);
    return repeat(attempt, error);
  });
  for (const delay of LATE_DELAYS_MS) {
    if (response.status !== GATEWAY_TIMEOUT) break;
    if (delay) await pauseInSession(delay);
    const again = await repeatIfLost(attempt, timeout);
    if (!TOO_BUSY.includes(again.status)) response = again;
  }
  return response;
};
