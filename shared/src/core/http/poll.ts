import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import type { ApiResult, FailedResult } from './api-result';

export interface Polling<Answer> {
  ask: () => Promise<ApiResult<Answer>>;
  ended: (answer: Answer) => boolean;
  /** Milliseconds between the questions. */
  every: number;
  /**
   * How often it asks before it gives up. Questions of a computer without a network or a user without a session say nothing, and
   * do not count.
   */
  atMost: number;
  /** So many failures in a row do not end it. */
  failuresAllowed: number;
  onAnswer?: (answer: Answer) => void;
  signal?: AbortSignal;
}
export type PollEnd<Answer> =
  | { end: 'done'; answer: Answer }
  /** `last` is what was known by then. */
  | { end: 'failed'; failure: FailedResult; last?: Answer }
  | { end: 'timeout'; last?: Answer }
  | { end: 'aborted'; last?: Answer };

/** Waits, or gives up at once when nobody wants the end any more. */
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

/** Just woken up, or between two networks. */
const isOffline = () => !navigator.onLine;

/**
 * True after a wait for the user's lost session. The work goes on without it, and each question meanwhile would open the
 * login gate once more. Whoever else signs in has nothing to do with the work, and hears nothing of it.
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

/** Follows work that goes on at the service. Asks at once, then after each pause. */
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
  let known: { last?: Answer } = {};
  let failures = 0;
  for (let left = atMost, hasAsked = false; left > 0; hasAsked = true) {
    if (hasAsked) await abortableSleep(every, signal);
    if (signal?.aborted) return { end: 'aborted', ...known };
    const answer = await ask();
    if (signal?.aborted) return { end: 'aborted', ...known };
    if (
      answer.error !== undefined &&
      (isOffline() || (answer.status === 401 && (await waitedForSession(await user, every, signal))))
    )
      continue;
    left -= 1;
    if (answer.error !== undefined) {
      failures += 1;
      if (failures > failuresAllowed) return { end: 'failed', failure: answer, ...known };
      continue;
    }
    failures = 0;
    known = { last: answer.data };
    onAnswer?.(answer.data);
    if (ended(answer.data)) return { end: 'done', answer: answer.data };
  }
  return { end: 'timeout', ...known };
}
