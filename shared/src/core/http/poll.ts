import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import type { ApiResult, FailedResult } from './api-result';

interface Polling<Answer> {
  ask: () => Promise<ApiResult<Answer>>;
  ended: (answer: Answer) => boolean;
  /** Milliseconds between two requests. */
  every: number;
  /**
   * The maximum number of requests. Those sent while the computer is offline or the session is lost do not
   * count.
   */
  atMost: number;
  /** The number of consecutive failures that do not end the polling. */
  failuresAllowed: number;
  onAnswer?: (answer: Answer) => void;
  signal?: AbortSignal;
}
export type PollEnd<Answer> =
  | { end: 'done'; answer: Answer }
  /** `last` is the last successful response. */
  | { end: 'failed'; failure: FailedResult; last?: Answer }
  | { end: 'timeout'; last?: Answer }
  | { end: 'aborted'; last?: Answer };

/** Resolves after the time, or at once when the signal aborts. */
const abortableSleep = (ms: number, signal?: AbortSignal) =>
  new Promise<void>((resolve) => {
    const stop = () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', stop);
      resolve();
    };
    const timer = setTimeout(stop, ms);
    if (signal?.aborted) stop();
    signal?.addEventListener('abort', stop);
  });

/** For example just after waking up, or between two networks. */
const isOffline = () => !navigator.onLine;

/**
 * Waits until the user is signed in again and returns whether it had to. The work continues at the service,
 * and requests without a session would each open the login gate. Polling does not continue for another user.
 */
async function waitedForSession(
  userId: string | undefined,
  every: number,
  signal?: AbortSignal,
): Promise<boolean> {
  const tokens = getGlobalAuthTokenStorage();
  const isBack = async () =>
    (await tokens.checkAuthStatus()) && (userId === undefined || (await tokens.getUserId()) === userId);
  let hasWaited = false;
  while (!(await isBack())) {
    if (signal?.aborted) break;
    await abortableSleep(every, signal);
    hasWaited = true;
  }
  return hasWaited;
}

/** Polls the service until a job has ended. The first request is sent at once. */
export async function poll<Answer>({
  ask,
  ended,
  every,
  atMost,
  failuresAllowed,
  onAnswer,
  signal,
}: Polling<Answer>): Promise<PollEnd<Answer>> {
  const user = getGlobalAuthTokenStorage().getUserId();
  let lastResponse: { last?: Answer } = {};
  let failures = 0;
  for (let requestsLeft = atMost, hasAsked = false; requestsLeft > 0; hasAsked = true) {
    if (hasAsked) await abortableSleep(every, signal);
    if (signal?.aborted) return { end: 'aborted', ...lastResponse };
    const response = await ask();
    if (signal?.aborted) return { end: 'aborted', ...lastResponse };
    if (
      response.error !== undefined &&
      (isOffline() || (response.status === 401 && (await waitedForSession(await user, every, signal))))
    )
      continue;
    requestsLeft -= 1;
    if (response.error !== undefined) {
      failures += 1;
      if (failures > failuresAllowed) return { end: 'failed', failure: response, ...lastResponse };
      continue;
    }
    failures = 0;
    lastResponse = { last: response.data };
    onAnswer?.(response.data);
    if (ended(response.data)) return { end: 'done', answer: response.data };
  }
  return { end: 'timeout', ...lastResponse };
}
