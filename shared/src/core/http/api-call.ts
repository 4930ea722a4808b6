import { startTimeout, timeoutFor } from '../timeouts';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { isViewSessionReadonlyResponse } from '../session/handoff';
import { notifyViewSessionReadonly } from '../session/handoff-notices';
import { isRefusal, refusal, REFUSED, type ApiResult } from './api-result';
import { baseAddress, type RequestTarget } from './base-addresses';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { GATEWAY_TIMEOUT } from './lost-response';
import { withQuery, type Query } from './query';
import { checkAndHandleToken } from './session-check';
import { handleLostSession } from './unauthorized';
import { isWebPage } from './web-page';

export interface ApiRequest extends RequestInit {
  /** The timeout in milliseconds, if it differs from the default. */
  timeoutMs?: number;
  /**
   * The request is idempotent and is sent again when the connection breaks. Always true for PUT and DELETE.
   */
  isRepeatable?: boolean;
  /** Sends no token, even if one is stored. For public endpoints. */
  isAnonymous?: boolean;
}

/** Request timeout, too early, too many requests. */
const TOO_BUSY = [408, 425, 429];

/** Returns the options of a request with a JSON body. */
export const jsonRequest = (method: string, body: unknown): RequestInit => ({
  method,
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify(body),
});

/**
 * Sends a request to the service. All requests go through this function, except uploads with progress and
 * event streams. Never throws, and always ends after a timeout (`timeouts.ts`).
 *
 * @param path starts with "/" and may contain a query
 * @param noBody only the status matters
 * @param tokenOverride is sent instead of the stored token; a 401 then does not end the stored session
 * @param skipAuth for public endpoints: needs no session, and a 401 does not end the stored one
 */
export async function apiCall<Data = unknown>(
  path: string,
  { timeoutMs, isRepeatable, ...init }: ApiRequest = {},
  query?: Query | null,
  target: RequestTarget = 'web',
  noBody = false,
  tokenOverride?: string | null,
  skipAuth = false,
): Promise<ApiResult<Data>> {
  const timeout = startTimeout(timeoutMs ?? timeoutFor(path, init.method), init.signal);
  const address = baseAddress(target) + withQuery(path, query ?? {});
  const request = { ...init, signal: timeout.signal };
  const expected = noBody ? 'none' : target === 'storage' ? 'bytes' : 'json';
  const usesSession = !tokenOverride && !skipAuth;
  const isDeletion = init.method === 'DELETE';
  const send = () => sendRequest<Data>(address, request, expected, usesSession, tokenOverride);
  try {
    return await send().catch(async (error: unknown) => {
      const mayRepeat = isDeletion || init.method === 'PUT' || isRepeatable;
      if (!mayRepeat || skipAuth || timeout.signal.aborted) throw error;
      // Perhaps only the response was lost: a record that was already deleted is then not found.
      const again = await send();
      // The service did not process this attempt, so the outcome of the first one is still unknown.
      if (TOO_BUSY.includes(again.status)) throw error;
      return isDeletion && again.status === 404 ? { data: undefined as Data, status: 204 } : again;
    });
  } catch (error) {
    return failedCall(error, path, init.signal);
  } finally {
    timeout.stop();
  }
}

/** Calls a public endpoint: needs no session, and a 401 does not end the stored one. */
export const publicCall = <Data = unknown>(
  path: string,
  init?: ApiRequest,
  query?: Query | null,
): Promise<ApiResult<Data>> => apiCall<Data>(path, init, query, 'web', false, null, true);

/** Calls the service with the given token, or with the stored session. */
export const callWith = <Data = unknown>(
  token: string | null | undefined,
  path: string,
  init?: ApiRequest,
): Promise<ApiResult<Data>> => apiCall<Data>(path, init, undefined, 'web', false, token);

/**
 * Sends the request and reads the response. Throws if there is none or if it cannot be parsed.
 *
 * @param usesSession the request needs the stored session, and a 401 ends that session
 */
async function sendRequest<Data>(
  address: string,
  { isAnonymous, ...init }: ApiRequest,
  expected: 'none' | 'bytes' | 'json',
  usesSession: boolean,
  ownToken: string | null | undefined,
): Promise<ApiResult<Data>> {
  if (usesSession && !(await checkAndHandleToken())) {
    await handleLostSession();
    return { error: 'Authentication required', status: 401 };
  }
  const token = ownToken || (isAnonymous ? undefined : await getGlobalAuthTokenStorage().getAccessToken());
  const response = await fetch(address, {
    ...init,
    headers: await requestHeaders(init.headers, token),
  });
  const { status, ok } = response;
  const isPage = isPageIn(response);
  if (status === 401) {
    discardBody(response);
    // Some proxies answer every request with their own login page. That does not end the session, so a public
    // endpoint is requested to find out.
    if (isPage && isPageIn(await fetch(`${baseAddress('web')}/app-version`))) throw new UnreadableBody();
    if (usesSession) await handleLostSession(token ?? '');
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
    return JSON.parse(text) as Data;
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
