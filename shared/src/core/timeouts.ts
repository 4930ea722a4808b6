/**
 * Timeouts in milliseconds. Event streams and uploads with progress have an idle timeout instead.
 */
export const READ_TIMEOUT_MS = 30_000;
/** Long, because after a timeout it is unknown whether the service made the change. */
export const CHANGE_TIMEOUT_MS = 120_000;
/** For files on a slow connection. */
export const FILE_TIMEOUT_MS = 10 * 60_000;
/** The bytes that a slow connection sends in a millisecond. */
const SLOW_SPEED = 10;
/** For sending files without showing progress: a small one needs hardly longer than other changes. */
export const uploadTimeout = (files: readonly Blob[]): number =>
  files.reduce((ms, { size }) => Math.min(FILE_TIMEOUT_MS, ms + size / SLOW_SPEED), CHANGE_TIMEOUT_MS);

/**
 * Creating a chat, requesting a code and signing in time out as early as reads: the user waits for them, and
 * trying again has no cost. Changes that must be made once (`sendChange`) never time out so early.
 */
const SHORT_TIMEOUT_PATHS = /^\/(chats|auth\/[\w-]*(otp|login)[\w-]*)$/;

export const timeoutFor = (path: string, method = 'GET'): number =>
  method === 'GET' || (method === 'POST' && SHORT_TIMEOUT_PATHS.test(path))
    ? READ_TIMEOUT_MS
    : CHANGE_TIMEOUT_MS;

/**
 * Returns a signal that aborts when the timeout expires or `callerSignal` aborts. Call `stop` after reading the
 * response.
 */
export function startTimeout(timeoutMs: number, callerSignal?: AbortSignal | null) {
  const timeout = new AbortController();
  const timer = setTimeout(
    () => timeout.abort(new DOMException('The request timed out', 'TimeoutError')),
    timeoutMs,
  );
  return {
    signal: callerSignal ? AbortSignal.any([callerSignal, timeout.signal]) : timeout.signal,
    stop: () => clearTimeout(timer),
  };
}
