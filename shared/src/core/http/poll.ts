import { currentSession } from '../session/current-session';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import type { ApiResult, FailedResult } from './api-result';

interface PollOptions<Result> {
  request: () => Promise<ApiResult<Result>>;
  hasEnded: (result: Result) => boolean;
  intervalMs: number;
  /** Requests sent while the computer is offline or the session is lost do not count. */
  maxRequests: number;
  /** The number of consecutive failures that do not end the polling. */
  maxFailures: number;
  onResponse?: (result: Result) => void;
  signal?: AbortSignal;
}
/** `lastResult` is that of the last successful request; undefined if none was. */
export type PollEnd<Result> =
  | { end: 'done'; result: Result }
  | { end: 'failed'; failure: FailedResult; lastResult: Result | undefined }
  | { end: 'timeout'; lastResult: Result | undefined }
  /** Also at the end of the user's session. */
  | { end: 'aborted'; lastResult: Result | undefined };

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

/**
 * Waits until the same user is signed in again, as every request without a session would open the login gate. The job
 * continues at the service. Returns whether the session was missing.
 */
async function waitForSession(
  userId: string | undefined,
  sleep: () => Promise<void>,
  isAborted: () => boolean,
): Promise<boolean> {
  const tokens = getGlobalAuthTokenStorage();
  const isSignedIn = async () =>
    (await tokens.checkAuthStatus()) && (userId === undefined || (await tokens.getUserId()) === userId);
  let wasMissing = false;
  while (!(await isSignedIn())) {
    if (isAborted()) break;
    await sleep();
    wasMissing = true;
  }
  return wasMissing;
}

/** Polls the service until a job has ended. The first request is sent at once. */
export async function poll<Result>({
  request,
  hasEnded,
  intervalMs,
  maxRequests,
  maxFailures,
  onResponse,
  signal,
}: PollOptions<Result>): Promise<PollEnd<Result>> {
  const session = currentSession();
  const userId = getGlobalAuthTokenStorage().getUserId();
  const isAborted = () => signal?.aborted === true || session.hasEnded;
  const sleep = () => session.until(abortableSleep(intervalMs, signal), undefined);
  let lastResult: Result | undefined;
  let requests = 0;
  let failures = 0;
  /** Whether a request failed only because the computer is offline or the session was lost; then waits for a new one. */
  const waitIfInterrupted = async ({ status }: FailedResult) =>
    !navigator.onLine || (status === 401 && (await waitForSession(await userId, sleep, isAborted)));
  while (!isAborted()) {
    const response = await request();
    if (isAborted()) break;
    if (response.error === undefined) {
      failures = 0;
      lastResult = response.data;
      onResponse?.(response.data);
      if (hasEnded(response.data)) return { end: 'done', result: response.data };
      requests += 1;
    } else if (!(await waitIfInterrupted(response))) {
      failures += 1;
      if (failures > maxFailures) return { end: 'failed', failure: response, lastResult };
      requests += 1;
    }
    if (requests >= maxRequests) return { end: 'timeout', lastResult };
    await sleep();
  }
  return { end: 'aborted', lastResult };
}
