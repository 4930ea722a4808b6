import { pauseInSession } from '../session/current-session';
import type { ApiResult } from './api-result';
import { GATEWAY_TIMEOUT, RETRY_DELAYS_MS, TOO_BUSY } from './lost-response';

/** Decides whether a request is sent again. An attempt throws if no readable response arrives. */
export type RetryPolicy = <Data>(
  attempt: () => Promise<ApiResult<Data>>,
  timeout: AbortSignal,
) => Promise<ApiResult<Data>>;

/** Sends a request; while its response is lost, sends it again after each of the delays, but only once after the timeout. */
const repeatAfter =
  (...delays: readonly number[]): RetryPolicy =>
  async (attempt, timeout) => {
    let lost: unknown;
    for (const delay of [0, ...delays]) {
      if (delay) await pauseInSession(delay);
      const isLast = timeout.aborted;
      try {
        const response = await attempt();
        // A busy service has not processed this attempt, but may have processed an earlier one.
        if (!lost || !TOO_BUSY.includes(response.status)) return response;
      } catch (error) {
        lost = error;
      }
      if (isLast) break;
    }
    throw lost;
  };

/** Sends a request again, once, if its response is lost. */
export const repeatIfLost = repeatAfter(0);

/** Repeats for as long as connections usually stay broken. Without a network nothing was sent, so it may fail early. */
const repeatWhileBroken: RetryPolicy = (attempt, timeout) =>
  (navigator.onLine ? repeatAfter(0, ...RETRY_DELAYS_MS) : repeatIfLost)(attempt, timeout);

/** The delays before the attempts after a 504; in all `LATE_MS`, while the service may still be at work. */
const DELAYS_AFTER_504_MS = [0, 3000, 9000, 18_000];

/** Sends a request again while the connection is broken, and while a gateway reports a timeout (504). */
export const repeatUntilAnswered: RetryPolicy = async (attempt, timeout) => {
  let response = await repeatWhileBroken(attempt, timeout);
  for (const delay of DELAYS_AFTER_504_MS) {
    if (response.status !== GATEWAY_TIMEOUT || timeout.aborted) break;
    if (delay) await pauseInSession(delay);
    const again = await repeatWhileBroken(attempt, timeout);
    // A busy service has not processed this attempt, so the 504 of the earlier one still counts.
    if (!TOO_BUSY.includes(again.status)) response = again;
  }
  return response;
};
