/**
 * Timeouts in milliseconds. Event streams and uploads with progress end after a time without data instead.
 */
export const READ_LIMIT = 30_000;
/** Changes get a long timeout, because the service may have made them before it expires. */
export const CHANGE_LIMIT = 120_000;
/** For files on a slow connection. */
export const FILE_LIMIT = 10 * 60_000;

/**
 * Creating a chat, requesting a code and signing in time out as early as reads: the user waits for them, and
 * trying again has no cost.
 */
const SHORT_TIMEOUT_PATHS = /^\/(chats|auth\/(otp|login)[\w-]*)$/;

export const timeLimitOf = (path: string, method = 'GET'): number =>
  method === 'GET' || (method === 'POST' && SHORT_TIMEOUT_PATHS.test(path)) ? READ_LIMIT : CHANGE_LIMIT;

/**
 * Returns a signal that aborts when the timeout expires or `given` aborts. Call `stop` after reading the
 * response.
 */
export function startTimeLimit(limit: number, given?: AbortSignal | null) {
  const timeout = new AbortController();
  const timer = setTimeout(
    () => timeout.abort(new DOMException('The request timed out', 'TimeoutError')),
    limit,
  );
  return {
    signal: given ? AbortSignal.any([given, timeout.signal]) : timeout.signal,
    stop: () => clearTimeout(timer),
  };
}
