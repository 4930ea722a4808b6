import { pauseInSession } from '../session/current-session';
import type { ApiResult } from './api-result';
import { GATEWAY_TIMEOUT, LATE_CHECK_MS, LATE_MS } from './lost-response';

/** Decides how often a request is sent. An attempt throws if its response is lost. */
export type Run = <Data>(
  attempt: () => Promise<ApiResult<Data>>,
  timeout: AbortSignal,
) => Promise<ApiResult<Data>>;

/** Request timeout, too early, too many requests. */
const TOO_BUSY = [408, 425, 429];

/**
 * Sends a request again if its response is lost, and for half a minute while a gateway reports that the service is still at
 * work. For requests that may be sent twice.
 */
export const repeatUntilAnswered: Run = async (attempt, timeout) => {
  let response = await attempt().catch(async (error: unknown) => {
    if (timeout.aborted) throw error;
    const again = await attempt();
    // The service did not process this attempt, so the outcome of the first one is still unknown.
    if (TOO_BUSY.includes(again.status)) throw error;
    return again;
  });
  for (let waited = 0; response.status === GATEWAY_TIMEOUT && waited <= LATE_MS; waited += LATE_CHECK_MS) {
    if (waited) await pauseInSession(LATE_CHECK_MS);
    const again = await attempt();
    if (!TOO_BUSY.includes(again.status)) response = again;
  }
  return response;
};
