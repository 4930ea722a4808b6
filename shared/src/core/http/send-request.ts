import { parseForeignJson } from '@/platform/limit-marks';
import { currentSession, SESSION_ENDED, type UserSession } from '../session/current-session';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { isViewSessionReadonlyResponse } from '../session/handoff';
import { notifyViewSessionReadonly } from '../session/handoff-notices';
import { startTimeout, timeoutFor } from '../timeouts';
import { isRefusal, refusal, REFUSED, type ApiResult } from './api-result';
import { baseAddress, type RequestTarget } from './base-addresses';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { GATEWAY_TIMEOUT } from './lost-response';
import { withQuery, type Query } from './query';
import type { RetryPolicy } from './repeat';
import { checkAndHandleToken } from './session-check';
import { handleLostSession } from './unauthorized';
import { isWebPage } from './web-page';

export interface ServiceRequest extends RequestInit {
  /** The timeout in milliseconds, if it differs from the default. */
  timeoutMs?: number | undefined;
  query?: Query | null | undefined;
  target?: RequestTarget | undefined;
  /** Only the status matters. */
  noBody?: boolean | undefined;
  /** Is sent instead of the stored token; a 401 then does not end the stored session. */
  token?: string | null | undefined;
  /** For public endpoints: needs no session, and a 401 does not end the stored one. */
  isPublic?: boolean | undefined;
  /** Sends no token, even if one is stored. For public endpoints. */
  isAnonymous?: boolean | undefined;
  /** Whose request it is, if the session may have changed since the user started it. */
  session?: UserSession | undefined;
}

/**
 * Sends a request to the service. Never throws, and always ends after a timeout (`timeouts.ts`), or when the session of the user
 * who has started it ends.
 *
 * @param policy decides whether the request is sent again
 */
export async function requestFromService<Data>(
  path: string,
  {
    timeoutMs,
    query,
    target = 'web',
    noBody,
    token,
    isPublic,
    session = currentSession(),
    ...init
  }: ServiceRequest,
  policy: RetryPolicy = (attempt) => attempt(),
): Promise<ApiResult<Data>> {
  const timeout = startTimeout(timeoutMs ?? timeoutFor(path, init.method), init.signal);
  const address = baseAddress(target) + withQuery(path, query ?? {});
  const request = { ...init, signal: timeout.signal };
  const expected = noBody ? 'none' : target === 'storage' ? 'bytes' : 'json';
  const own = token || isPublic ? undefined : session;
  const work = policy(() => sendRequest<Data>(address, request, expected, own, token), timeout.signal);
  try {
    return await (own ? own.until(work, SESSION_ENDED) : work);
  } catch (error) {
    return failedCall(error, path, init.signal);
  } finally {
    timeout.stop();
  }
}

/**
 * Sends the request and reads the response. Throws if there is none or if it cannot be parsed.
 *
 * @param session the user's session, whose stored token is sent, and which a 401 ends
 */
async function sendRequest<Data>(
  address: string,
  { isAnonymous, ...init }: Pick<ServiceRequest, 'isAnonymous'> & RequestInit,
  expected: 'none' | 'bytes' | 'json',
  session: UserSession | undefined,
  ownToken: string | null | undefined,
): Promise<ApiResult<Data>> {
  if (session?.hasEnded) return SESSION_ENDED;
  if (session && !(await checkAndHandleToken())) {
    if (!session.hasEnded) await handleLostSession();
    return SESSION_ENDED;
  }
  const token = ownToken || (isAnonymous ? undefined : await getGlobalAuthTokenStorage().getAccessToken());
  const headers = await requestHeaders(init.headers, token);
  // The stored token may be that of the next user.
  if (session?.hasEnded) return SESSION_ENDED;
  const response = await fetch(address, { ...init, headers });
  const { status, ok } = response;
  const isPage = isPageIn(response);
  if (status === 401) {
    discardBody(response);
    // Some proxies answer every request with their own login page. That does not end the session, so a public
    // endpoint is requested to find out.
    if (isPage && isPageIn(await fetch(`${baseAddress('web')}/app-version`))) throw new UnreadableBody();
    if (session) await handleLostSession(token ?? '');
    return { error: '认证失败', status };
  }
  if (expected !== 'json') {
    const bytes = await response.arrayBuffer();
    if (!ok) return { error: REFUSED, status };
    if (bytes.byteLength && isPage) throw new UnreadableBody();
    return { data: (expected === 'none' ? undefined : bytes) as Data, status };
  }
  // A gateway that has given up responds with a page of its own.
  if (status === GATEWAY_TIMEOUT) return refusal(await readJson(response).catch(() => null), status);
  const body = await readJson<Data>(response);
  if (ok && !isRefusal(body)) return { data: body, status };
  if (isViewSessionReadonlyResponse(status, body)) notifyViewSessionReadonly();
  return refusal(body, ok ? 400 : status);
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

const isPageIn = ({ headers }: Response): boolean => isWebPage(headers.get('content-type'));

/** Releases the connection, which an unread body would block. */
const discardBody = (response: Response): void => void response.body?.cancel().catch(() => undefined);

class UnreadableBody extends Error {}

async function readJson<Data>(response: Response): Promise<Data> {
  const text = await response.text();
  try {
    return parseForeignJson(text) as Data;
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
