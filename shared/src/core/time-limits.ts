/** How many milliseconds a request may take. Streams end by silence, uploads with progress when nothing moves. */
export const READ_LIMIT = 30_000;
/** What changes or costs something is given up late: it may have happened all the same. */
export const CHANGE_LIMIT = 120_000;
/** Files over a slow line. */
export const FILE_LIMIT = 10 * 60_000;

/**
 * A new chat is waited for like a reading: the question behind it is still in the user's hands. So are codes and sign-ins:
 * there is nothing else to do meanwhile, and another attempt costs nothing.
 */
const ASKED_AGAIN_EARLY = /^\/(chats|auth\/(otp|login)[\w-]*)$/;

export const timeLimitOf = (path: string, method = 'GET'): number =>
  method === 'GET' || (method === 'POST' && ASKED_AGAIN_EARLY.test(path)) ? READ_LIMIT : CHANGE_LIMIT;

/** A signal that also ends a request after its time. Call `stop` once the answer has been read. */
export function startTimeLimit(limit: number, given?: AbortSignal | null) {
  const late = new AbortController();
  const timer = setTimeout(
    () => late.abort(new DOMException('The request timed out', 'TimeoutError')),
    limit,
  );
  return {
    signal: given ? AbortSignal.any([given, late.signal]) : late.signal,
    stop: () => clearTimeout(timer),
  };
}
