import { pauseInSession } from '../session/current-session';
import type { ApiResult } from './api-result';
import { GATEWAY_TIMEOUT, RETRY_DELAYS_MS } from './lost-response';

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

/** Like `repeatIfLost`, but goes on for as long as connections usually stay broken. */
const repeatWhileBroken: RetryPolicy = (attempt, timeout) => {
  const { onLine: wasSent } = navigator;
  let response = repeatIfLost(attempt, timeout);
  for (const delay of RETRY_DELAYS_MS)
    response = response.catch(async (error: unknown) => {
      if (timeout.aborted || !wasSent) throw error;
      await pauseInSession(delay);
      return repeat(attempt, error);
    });
  return response;
};

/** Half a minute in all, as long as the result of a request can still appear after a 504. */
const LATE_DELAYS_MS = [0, 3000, 9000, 18_000];

/** Sends a request again while the connection is broken, and while a gateway reports a timeout (504). */
export const repeatUntilAnswered: RetryPolicy = async (attempt, timeout) => {
  let response = await repeatWhileBroken(attempt, timeout);
  for (const delay of LATE_DELAYS_MS) {
    if (response.status !== GATEWAY_TIMEOUT) break;
    if (delay) await pauseInSession(delay);
    const again = await repeatWhileBroken(attempt, timeout);
    if (!TOO_BUSY.includes(again.status)) response = again;
  }
  return response;
};
