import { suspendAutoOpen } from '@/platform/auto-open';
import { currentSession } from '../session/current-session';
import { CHANGE_TIMEOUT_MS, FILE_TIMEOUT_MS } from '../timeouts';
import type { ApiResult } from './api-result';
import { missingAsDeleted } from './lost-response';
import { carryOutOnce, type Finding } from './once';
import { repeatIfLost, repeatUntilAnswered, type RetryPolicy } from './repeat';
import { sendRequest, type ServiceRequest } from './send-request';
import { sendWithProgress, type UploadOptions } from './send-upload';

/**
 * How it becomes known whether a change was made if its response is lost or late:
 * - "bestEffort": it does not matter. Previews, texts to translate, read marks.
 * - "repeatable": the change is sent again, because making it twice has the same effect. Deletions, new values.
 * - "once": the change is sent again with the same `client_token`, by which the service recognizes it.
 * - `{ read, find }`: the result is found in what `read` returns. For changes that must not be made twice either.
 * - "followed": the caller has stored what it asks for, and follows it until its outcome is known.
 */
export type Outcome<Data = unknown, State = never> =
  | 'bestEffort'
  | 'repeatable'
  | 'once'
  | 'followed'
  | Finding<Data, State>;

export interface ChangeOptions<Data> extends Pick<
  ServiceRequest,
  'query' | 'timeoutMs' | 'signal' | 'target' | 'token' | 'isPublic' | 'noBody'
> {
  headers?: Record<string, string>;
  /** Sends the body as an upload: always with POST, and without a time limit as long as it progresses. */
  upload?: Pick<UploadOptions, 'onProgress'> | undefined;
  /** Reads the response. For a change that must be made once, an unreadable one counts as lost. */
  parse?(response: ApiResult): ApiResult<Data>;
}

/** A few endpoints expect this header even without a body. */
export const JSON_TYPE = { 'Content-Type': 'application/json' };
const isRaw = (body: object | null): body is FormData | Blob =>
  body instanceof FormData || body instanceof Blob;

/**
 * Changes something at the service. It belongs to the user who is signed in when it is called: after his session has ended,
 * nothing is sent, unless it needs none (`token`, `isPublic`). Never throws.
 */
export async function sendChange<Data = unknown, State = never>(
  method: 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  body: object | null,
  outcome: Outcome<Data, State>,
  {
    parse = (response) => response as ApiResult<Data>,
    headers = {},
    query,
    upload,
    ...more
  }: ChangeOptions<Data> = {},
): Promise<ApiResult<Data>> {
  const session = currentSession();
  // Files can take many minutes, so an upload stops when the user signs out.
  const options = isRaw(body)
    ? { ...more, signal: AbortSignal.any([session.signal, more.signal ?? session.signal]) }
    : more;
  const request = {
    ...options,
    session,
    method,
    headers: { ...(body && !isRaw(body) && JSON_TYPE), ...headers },
    ...(body && { body: isRaw(body) ? body : JSON.stringify(body) }),
  };
  async function send(
    token?: string,
    policy?: RetryPolicy,
    timeoutMs = options.timeoutMs,
  ): Promise<ApiResult<Data>> {
    const wholeQuery = token ? { ...query, client_token: token } : query;
    const file = isRaw(body) ? body : undefined;
    const endUpload = file && suspendAutoOpen();
    const sending =
      upload && file
        ? sendWithProgress(path, file, { ...options, ...upload, headers, query: wholeQuery })
        : sendRequest(path, { ...request, timeoutMs, query: wholeQuery }, policy);
    const response = await sending.finally(endUpload);
    const isDeletion = method === 'DELETE' && outcome === 'repeatable';
    return parse(isDeletion ? missingAsDeleted(response) : response);
  }
  if (outcome === 'bestEffort' || outcome === 'followed') return send();
  if (outcome === 'repeatable') return send(undefined, repeatUntilAnswered);
  // A PUT replaces the record, so it can be sent again before `read` looks for its result. "once" has a policy of its own.
  const policyToFind = method === 'PUT' ? repeatIfLost : undefined;
  const timeoutMs = options.timeoutMs ?? (upload ? FILE_TIMEOUT_MS : CHANGE_TIMEOUT_MS);
  return carryOutOnce(
    `${method} ${path}`,
    body,
    outcome,
    (token, policy = policyToFind) => send(token, policy, timeoutMs),
    timeoutMs,
  );
}
