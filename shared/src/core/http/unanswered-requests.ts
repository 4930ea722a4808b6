import { isRecord } from '@/platform/is-record';
import { takeLock } from '@/platform/window-locks';
import { randomUuid } from '../random-id';
import { currentSession } from '../session/current-session';
import { readItemSync, writeItemSync } from '../storage/page-stores';
import { CHANGE_TIMEOUT_MS, FILE_TIMEOUT_MS } from '../timeouts';
import type { ApiResult, FailedResult } from './api-result';
import { awaitResult, isOutcomeUnknown, LATE_MS } from './lost-response';
import { STATE_UNKNOWN } from './read-before-action';

const KEY = 'sw.requests.unanswered';
/**
 * How long to remember a request that can be continued at any time, because the service knows its token or its result can be told from
 * all others. Long enough to outlast most changes of the device's clock.
 */
export const KEPT_MS = 24 * 3_600_000;
/** For requests whose caller always finds out later what became of them, since the device's date may be wrong. */
export const FOREVER_MS = Number.MAX_SAFE_INTEGER;
/** How long an expired request stays stored: `keep` needs it if the response arrives late. */
const REMOVED_AFTER_MS = FILE_TIMEOUT_MS;

/** Stored on the device, so fields keep their names. */
export interface UnansweredRequest {
  /** The kind of request. Only requests of one scope and user can overlap. */
  scope: string;
  /** Missing if it was stored by a guest, in a view session, or by an older version. */
  user?: string | undefined;
  /** What was asked for, item by item. */
  items: readonly string[];
  /** Sent with each attempt, so that the service recognizes the request. */
  token: string;
  /**
   * Ids of the records before sending, in long lists only of the newest. They tell which records are new without comparing times.
   * Absent until they have been read, and in requests whose result is recognized without them.
   */
  known?: readonly string[] | undefined;
  /** Expiry, by the device's clock. Until then, equal items belong to this request. */
  until: number;
  /**
   * Until then the service may still carry it out, so its result is awaited before it is sent again. Each attempt has another
   * time. Older versions stored only `until`.
   */
  lateUntil?: number;
  /** Some of its items were requested again, in any window. */
  isRepeated?: boolean;
}
/** The part of a request that is to be sent now. */
export interface RequestPart extends UnansweredRequest {
  /** An earlier attempt may have been processed. */
  isRepeated: boolean;
}
interface NewRequest extends Partial<Pick<UnansweredRequest, 'known' | 'token' | 'user'>> {
  /** How long to remember it, if that is not as long as it may be carried out. */
  ms?: number;
}

const isRequest = (entry: unknown): entry is UnansweredRequest =>
  isRecord(entry) &&
  [entry['scope'], entry['token']].every((text) => typeof text === 'string') &&
  [entry['items'], entry['known'] ?? []].every(Array.isArray) &&
  Number(entry['until']) + REMOVED_AFTER_MS > Date.now();
function parse(text: string | null): UnansweredRequest[] {
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    return Array.isArray(stored) ? stored.filter(isRequest) : [];
  } catch {
    return [];
  }
}
const read = () => parse(readItemSync('localStorage', KEY));
const write = (all: readonly UnansweredRequest[]) =>
  writeItemSync('localStorage', KEY, all.length ? JSON.stringify(all) : null);
/**
 * Changes what is remembered, but not once the user's session has ended: all his actions then continue with a 401, which tells nothing
 * about their requests. So these are still known when he signs in again.
 */
function change(update: (all: readonly UnansweredRequest[]) => readonly UnansweredRequest[]): void {
  if (!currentSession().hasEnded) write(update(read()));
}

/** A request also counts as own while its user or the session's is unknown. */
function isOwn({ user }: UnansweredRequest): boolean {
  const { userId } = currentSession();
  return user === undefined || userId === undefined || user === userId;
}

/**
 * Requests that must not be made twice, from all windows, from before they are sent until their outcome is known.
 */
export const unansweredRequests = {
  of: (scope: string): UnansweredRequest[] =>
    read().filter((request) => request.scope === scope && request.until > Date.now() && isOwn(request)),

  find: (scope: string, item: string): UnansweredRequest | undefined =>
    unansweredRequests.of(scope).find(({ items }) => items.includes(item)),

  /** Also returns a request that has expired. */
  get: (token: string): UnansweredRequest | undefined => read().find((request) => request.token === token),

  /**
   * Stores a request. Call it before sending; call it synchronously on the press if another window could request the same
   * items meanwhile. Items of earlier requests keep their tokens, so that the service does nothing twice.
   * @returns the earlier requests with these items, and a new one for the others
   */
  begin(
    scope: string,
    items: readonly string[],
    { ms = CHANGE_TIMEOUT_MS, token = randomUuid(), known, user = currentSession().userId }: NewRequest = {},
  ): RequestPart[] {
    const newItems = new Set(items);
    const earlier: RequestPart[] = [];
    for (const request of unansweredRequests.of(scope)) {
      const repeated = request.items.filter((item) => newItems.has(item));
      for (const item of repeated) newItems.delete(item);
      if (repeated.length) earlier.push({ ...request, items: repeated, isRepeated: true });
    }
    const times = { until: Date.now() + ms, lateUntil: Date.now() + CHANGE_TIMEOUT_MS };
    const added: RequestPart[] = newItems.size
      ? [{ scope, user, items: [...newItems], token, ...times, isRepeated: false, known }]
      : [];

    const earlierTokens = new Set(earlier.map((part) => part.token));
    change((all) => [
      ...all.map((request) =>
        earlierTokens.has(request.token) ? { ...request, isRepeated: true } : request,
      ),
      ...added,
    ]);
    return [...earlier, ...added];
  },

  /** `begin` for a request with one item. */
  beginOne: (scope: string, item: string, options?: NewRequest): RequestPart =>
    unansweredRequests.begin(scope, [item], options)[0]!,

  /**
   * Remembers a request longer, even if it has just expired: when it is sent again, or when its response was lost.
   * @param lateMs how long the service may carry it out from now on, if that has changed; 0 if the caller has waited for the result
   */
  keep: (
    token: string,
    lateMs?: number,
    { ms = CHANGE_TIMEOUT_MS, ...more }: Pick<NewRequest, 'known' | 'ms'> = {},
  ): void =>
    change((all) =>
      all.map((request) => {
        if (request.token !== token) return request;
        const until = Math.max(request.until, Date.now() + ms);
        const { lateUntil: before = request.until } = request;
        const lateUntil = lateMs === undefined ? before : Date.now() + lateMs;
        return { ...request, ...more, until, lateUntil };
      }),
    ),

  /** Tells the other requests of a scope that this record is not their result. */
  addKnown: (scope: string, id: string): void =>
    change((all) =>
      all.map((request) =>
        request.scope === scope && request.known ? { ...request, known: [...request.known, id] } : request,
      ),
    ),

  /**
   * Forgets a request if this response tells its outcome. A refusal does so only if it answers the only attempt: it says nothing
   * about others, which another window may have made.
   */
  settle(token: string, response: ApiResult, attempts: number): void {
    if (isOutcomeUnknown(response)) return;
    const isRepeated = attempts > 1 || unansweredRequests.get(token)?.isRepeated === true;
    if (response.error === undefined || !isRepeated) unansweredRequests.forget(token);
  },

  forget: (...tokens: readonly string[]): void =>
    change((all) => all.filter(({ token }) => !tokens.includes(token))),

  /** Forgets single items of the user's requests. */
  forgetItems: (scope: string, items: readonly string[]): void =>
    change((all) =>
      all.flatMap((request) => {
        if (request.scope !== scope || !isOwn(request)) return [request];
        const rest = request.items.filter((item) => !items.includes(item));
        return rest.length ? [{ ...request, items: rest }] : [];
      }),
    ),

  /** Forgets the requests of a deleted user, and those of unknown users, which may be his. */
  forgetUser: (userId: string): void =>
    write(read().filter(({ user }) => user !== undefined && user !== userId)),
};

/** Calls `onAnswered` with the scope of each request whose outcome another window has learnt. */
export function onAnsweredElsewhere(onAnswered: (scope: string) => void, signal: AbortSignal): void {
  const onStorage = ({ key, oldValue, newValue }: StorageEvent) => {
    if (key !== KEY) return;
    const pending = new Set(parse(newValue).map(({ token }) => token));
    for (const { scope, token } of parse(oldValue)) if (!pending.has(token)) onAnswered(scope);
  };
  window.addEventListener('storage', onStorage, { signal });
}

/** How long the result of an earlier request is awaited before it is sent again. */
export const remainingWaitMs = ({ until, lateUntil = until }: UnansweredRequest, isCostly: boolean): number =>
  Math.min(isCostly ? CHANGE_TIMEOUT_MS : LATE_MS, Math.max(0, lateUntil - Date.now()));

/** Lets one window decide at a time. After the end of the session nobody waits, since nothing is stored or sent any more. */
async function inTurn<Decision>(decide: () => Decision): Promise<Decision> {
  const turn = takeLock(KEY);
  await currentSession().until(turn, undefined);
  try {
    return decide();
  } finally {
    void turn.then((release) => release());
  }
}

/**
 * Waits for the result of an earlier request before it is sent again, at most until another window has learnt its outcome.
 * @param isCostly whether a second one would cost points or send mails. Then it must not be sent while the state cannot be read.
 * Otherwise the wait is half a minute at most: a duplicate is less trouble.
 * @returns the result or the failure to show. If there is neither, the caller sends the request again
 */
export async function awaitEarlier<Data, State>(
  { scope, items, token, known, user, until }: UnansweredRequest,
  isCostly: boolean,
  readState: () => Promise<ApiResult<State>>,
  find: (current: State) => Data | undefined,
): Promise<{ result?: Data | undefined; failure?: FailedResult }> {
  // Another window may have sent it again with a new token.
  const readLatest = () => unansweredRequests.get(token) ?? unansweredRequests.find(scope, items[0]!);
  const waitMs = (latest: UnansweredRequest | undefined) => (latest ? remainingWaitMs(latest, isCostly) : 0);
  const remember = (lateMs?: number) => {
    const latest = readLatest();
    if (latest) return unansweredRequests.keep(latest.token, lateMs);
    // Another window has learnt the outcome and forgotten the request.
    unansweredRequests.begin(scope, items, { token, known, user, ms: until - Date.now() });
    unansweredRequests.keep(token, lateMs ?? 0);
  };
  for (;;) {
    const awaited = readLatest();
    const isSettled = () => waitMs(readLatest()) === 0;
    const search = await awaitResult(readState, find, waitMs(awaited), isSettled);
    if (search.state === 'found') return search;
    if (search.state === 'unknown' && isCostly) {
      // The next press must look for the result too.
      remember();
      return { failure: STATE_UNKNOWN };
    }
    // If several windows have waited, only the first sends the request again; the others wait for that.
    const isFirst = await inTurn(() => {
      // Another window has sent it again, or has learnt its outcome.
      if (readLatest()?.lateUntil !== awaited?.lateUntil) return false;
      remember(LATE_MS);
      return true;
    });
    if (isFirst) return {};
  }
}
