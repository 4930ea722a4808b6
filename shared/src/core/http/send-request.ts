import { parseForeignJson } from '@/platform/limit-marks';
import { currentSession, SESSION_ENDED, type UserSession } from '../session/current-session';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { isViewSessionReadonlyResponse } from '../session/handoff';
import { notifyViewSessionReadonly } from '../session/handoff-notices';
import { READ_TIMEOUT_MS, startTimeout, timeoutFor } from '../timeouts';
import { isRefusal, refusal, REFUSED, type ApiResult } from './api-result';
import { baseAddress, type RequestTarget } from './base-addresses';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { GATEWAY_TIMEOUT } from './lost-response';
import { withQuery, type Query } from './query';
import type { RetryPolicy } from './repeat';
import { checkAndHandleToken } from './session-check';
import { handleLostSession } from './unauthorized';
import { isWebPage } from './web-page';

/** By default, a request needs the user's session, and a 401 ends that. */
interface Authorization {
  /** Is sent instead of the session's token. */
  token?: string | null | undefined;
  /** For public endpoints: sends the session's token only if there is one. */
  isPublic?: boolean | undefined;
  /** For public endpoints: sends no token. */
  isAnonymous?: boolean | undefined;
}
export interface ServiceRequest extends RequestInit, Authorization {
  /** The timeout in milliseconds, if it differs from the default. */
  timeoutMs?: number | undefined;
  query?: Query | null | undefined;
  /** Defaults to "web". Responses of the storage are read as bytes, others as JSON. */
  target?: RequestTarget | undefined;
  /** The response may be empty. */
  noBody?: boolean | undefined;
  /** Whose request it is, if the session may have changed since the user started it. */
  session?: UserSession | undefined;
}

/**
 * Sends a request to the service. Never throws, and always ends: after a timeout (`timeouts.ts`), or when the session of the user
 * who has started it ends.
 *
 * @param policy decides whether the request is sent again
 */
export async function sendRequest<Data>(
  path: string,
  {
    timeoutMs,
    query,
    target = 'web',
    noBody = false,
    token,
    isPublic,
    isAnonymous,
    session = currentSession(),
    ...init
  }: ServiceRequest,
  policy: RetryPolicy = (send) => send(),
): Promise<ApiResult<Data>> {
  let timeout = startTimeout(timeoutMs ?? timeoutFor(path, init.method), init.signal);
  const address = baseAddress(target) + withQuery(path, query ?? {});
  const neededSession = token || isPublic || isAnonymous ? undefined : session;

  async function attempt(): Promise<ApiResult<Data>> {
    if (neededSession && !(await canSendIn(neededSession))) return SESSION_ENDED;
    const sentToken = token || (isAnonymous ? undefined : await getGlobalAuthTokenStorage().getAccessToken());
    const headers = await requestHeaders(init.headers, sentToken);
    // The stored token may be that of the next user.
    if (neededSession?.hasEnded) return SESSION_ENDED;
    // A last attempt after the timeout only has to find out what became of the others.
    if (timeout.signal.aborted) timeout = startTimeout(READ_TIMEOUT_MS, init.signal);
    const response = await fetch(address, { ...init, headers, signal: timeout.signal });
    if (response.status === 401) {
      await throwIfFromProxy(response, timeout.signal);
      if (neededSession) await handleLostSession(sentToken ?? '');
      return { error: '认证失败', status: 401 };
    }
    return target === 'storage' ? readBytes(response) : readAnswer(response, noBody);
  }

  try {
    const work = policy(attempt, timeout.signal);
    return await (neededSession ? neededSession.until(work, SESSION_ENDED) : work);
  } catch (error) {
    return failedCall(error, path, init.signal);
  } finally {
    timeout.stop();
  }
}

/** Whether a request can be sent in this session. If it is missing, asks the user to sign in. */
async function canSendIn(session: UserSession): Promise<boolean> {
  if (session.hasEnded) return false;
  if (await checkAndHandleToken()) return true;
  if (!session.hasEnded) await handleLostSession();
  return false;
}

async function requestHeaders(own: HeadersInit | undefined, token: string | undefined): Promise<Headers> {
  const headers = new Headers(own);
  if (token) {
    try {
      headers.set('Authorization', `Bearer ${token}`);
    } catch {
      // The platform's error message may contain the token.
      throw new Error('The stored access token is damaged');
    }
  }
  for (const [name, value] of Object.entries(await getCachedDeviceInfoHeaders())) headers.set(name, value);
  return headers;
}

const isPage = ({ headers }: Response): boolean => isWebPage(headers.get('content-type'));

class UnreadableBody extends Error {}

/**
 * Throws if a 401 comes from a proxy, which does not end the session. Such proxies respond to every request with their own login
 * page, even to one for a public endpoint.
 */
async function throwIfFromProxy(response: Response, signal: AbortSignal): Promise<void> {
  // Releases the connection, which an unread body would block.
  response.body?.cancel().catch(() => undefined);
  if (isPage(response) && isPage(await fetch(`${baseAddress('web')}/app-version`, { signal })))
    throw new UnreadableBody();
}

async function readBytes<Data>(response: Response): Promise<ApiResult<Data>> {
  const { status, ok } = response;
  const bytes = await response.arrayBuffer();
  if (!ok) return { error: REFUSED, status };
  if (bytes.byteLength && isPage(response)) throw new UnreadableBody();
  return { data: bytes as Data, status };
}

async function readAnswer<Data>(response: Response, mayBeEmpty: boolean): Promise<ApiResult<Data>> {
  const { status, ok } = response;
  // A gateway that has given up responds with a page of its own.
  if (status === GATEWAY_TIMEOUT) return refusal(await readJson(response).catch(() => null), status);
  const body = await readJson(response, mayBeEmpty);
  if (ok && !isRefusal(body)) return { data: body as Data, status };
  if (isViewSessionReadonlyResponse(status, body)) notifyViewSessionReadonly();
  return refusal(body, ok ? 400 : status);
}

async function readJson(response: Response, mayBeEmpty = false): Promise<unknown> {
  const text = await response.text();
  if (!text && mayBeEmpty) return undefined;
  try {
    return parseForeignJson(text);
  } catch (error) {
    throw new UnreadableBody((error as Error).message);
  }
}

function failedCall(failure: unknown, path: string, signal?: AbortSignal | null): ApiResult<never> {
  const { name, message } = (failure ?? {}) as Partial<Error>;
  // A timeout is an error to report, unlike a request that the caller cancelled.
  const timedOut = name === 'TimeoutError';
  if (!timedOut && (signal?.aborted || name === 'AbortError')) return { error: '已取消', status: 499 };
  // Neither the query nor parts of the body may be logged.
  const reason = failure instanceof UnreadableBody ? 'the response is not JSON' : failure;
  console.error('API call failed:', reason, path.split('?')[0]);
  return { error: message || 'Unknown error', status: 500 };
}
