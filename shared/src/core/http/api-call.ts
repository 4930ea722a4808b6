import { startTimeLimit, timeLimitOf } from '../time-limits';
import { getGlobalAuthTokenStorage } from '../session/global-token-store';
import { isViewSessionReadonlyResponse } from '../session/handoff';
import { notifyViewSessionReadonly } from '../session/handoff-notices';
import { isRefusal, refusal, REFUSED, type ApiResult } from './api-result';
import { baseAddress, type RequestTarget } from './base-addresses';
import { getCachedDeviceInfoHeaders } from './device/device-headers';
import { withQuery, type Query } from './query';
import { checkAndHandleToken } from './session-check';
import { handleLostSession } from './unauthorized';
import { isWebPage } from './web-page';

export interface ApiRequest extends RequestInit {
  /** In milliseconds, for a request that may take longer than others of its kind. */
  timeLimit?: number;
  /** Done twice it is done once: asked again when the connection breaks. So is every PUT and DELETE. */
  isRepeatable?: boolean;
  /** Nobody need know who asks: the stored token stays here. For public endpoints. */
  isAnonymous?: boolean;
}

/** Timed out, too early, too many requests. */
const TOO_BUSY = [408, 425, 429];

/** The options of a request with a JSON body. */
export const jsonRequest = (method: string, body: unknown): RequestInit => ({
  method,
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify(body),
});

/**
 * The one way to call the service. Never throws, and never waits for ever: `time-limits.ts` says how long.
 *
 * @param path begins with "/" and may carry a query already
 * @param noBody only the status matters
 * @param tokenOverride sent instead of the stored token; a refusal then leaves the stored session alone
 * @param skipAuth for public endpoints: no session is needed, and a refusal leaves the stored one alone
 */
export async function apiCall<Data = unknown>(
  path: string,
  { timeLimit, isRepeatable, ...init }: ApiRequest = {},
  query?: Query | null,
  target: RequestTarget = 'web',
  noBody = false,
  tokenOverride?: string | null,
  skipAuth = false,
): Promise<ApiResult<Data>> {
  const limit = startTimeLimit(timeLimit ?? timeLimitOf(path, init.method), init.signal);
  const address = baseAddress(target) + withQuery(path, query ?? {});
  const request = { ...init, signal: limit.signal };
  const expected = noBody ? 'none' : target === 'storage' ? 'bytes' : 'json';
  const usesSession = !tokenOverride && !skipAuth;
  const isDeletion = init.method === 'DELETE';
  const ask = () => answerTo<Data>(address, request, expected, usesSession, tokenOverride);
  try {
    return await ask().catch(async (failure: unknown) => {
      const mayRepeat = isDeletion || init.method === 'PUT' || isRepeatable;
      if (!mayRepeat || skipAuth || limit.signal.aborted) throw failure;
      // Perhaps only the answer was lost: what has gone is no longer found.
      const again = await ask();
      // This refusal says nothing about the first attempt, whose outcome stays unknown.
      if (TOO_BUSY.includes(again.status)) throw failure;
      return isDeletion && again.status === 404 ? { data: undefined as Data, status: 204 } : again;
    });
  } catch (failure) {
    return failedCall(failure, path, init.signal);
  } finally {
    limit.stop();
  }
}

/** For public endpoints: nobody need be signed in, and a refusal ends no session. */
export const publicCall = <Data = unknown>(
  path: string,
  init?: ApiRequest,
  query?: Query | null,
): Promise<ApiResult<Data>> => apiCall<Data>(path, init, query, 'web', false, null, true);

/** With the caller's token, where there is one, else with the stored session. */
export const callWith = <Data = unknown>(
  token: string | null | undefined,
  path: string,
  init?: ApiRequest,
): Promise<ApiResult<Data>> => apiCall<Data>(path, init, undefined, 'web', false, token);

/**
 * Throws where nothing is heard, or nothing that can be read.
 *
 * @param usesSession it needs the stored session, and a refusal ends that
 */
async function answerTo<Data>(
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
    // A proxy that asks for a sign-in of its own does so whatever is asked for: that ends no session here.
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
      // The platform's own message may quote the value.
      throw new Error('The stored access token is damaged');
    }
  }
  for (const [name, value] of Object.entries(await getCachedDeviceInfoHeaders())) headers.set(name, value);
  return headers;
}

const isPageIn = ({ headers }: Response): boolean => isWebPage(headers.get('content-type'));

/** An unread body would hold its connection. */
const discardBody = (response: Response): void => void response.body?.cancel().catch(() => undefined);

class UnreadableBody extends Error {}

async function readJson<Data>(response: Response): Promise<Data> {
  const text = await response.text();
  try {
    return JSON.parse(text) as Data;
  } catch (failure) {
    throw new UnreadableBody((failure as Error).message);
  }
}

function failedCall(failure: unknown, path: string, signal?: AbortSignal | null): ApiResult<never> {
  const { name, message } = (failure ?? {}) as Partial<Error>;
  // Time that has run out is a failure to tell the user about, not a request that nobody wants any more.
  const timedOut = name === 'TimeoutError';
  if (!timedOut && (signal?.aborted || name === 'AbortError')) return { error: '已取消', status: 499 };
  // Neither the query nor a piece of the body belongs in the log.
  const reason = failure instanceof UnreadableBody ? 'the answer is not JSON' : failure;
  console.error('API call failed:', reason, path.split('?')[0]);
  return { error: message || 'Unknown error', status: 500 };
}
