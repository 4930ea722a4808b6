import { isRecord } from '@/platform/is-record';
import { randomUuid } from '../random-id';
import { currentSession } from '../session/current-session';
import { readItemSync, writeItemSync } from '../storage/page-stores';
import { CHANGE_TIMEOUT_MS, FILE_TIMEOUT_MS } from '../timeouts';
import type { ApiResult } from './api-result';
import { isOutcomeUnknown, LATE_MS } from './lost-response';

const KEY = 'sw.requests.unanswered';
/**
 * How long to keep a request whose repetition does not wait for `until`, because the service knows its token or the caller has a wait
 * of its own. Long enough to outlast most changes of the device's clock.
 */
export const KEPT_MS = 24 * 3_600_000;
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
  known?: readonly string[];
  /**
   * Expiry, by the device's clock. Until then, equal items belong to this request. By default this is its timeout, and after a
   * lost response the time in which its result may still appear.
   */
  until: number;
  /** Some of its items were requested again, in any window. */
  isRepeated?: boolean;
}
/** The part of a request that is to be sent now. */
export interface RequestPart extends UnansweredRequest {
  /** An earlier attempt may have been processed. */
  isRepeated: boolean;
}
interface NewRequest extends Partial<Pick<UnansweredRequest, 'known' | 'token' | 'user'>> {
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

  has: (token: string): boolean => read().some((request) => request.token === token),

  /**
   * Stores a request for `ms`. Call it before sending; call it synchronously on the press if another window could request the same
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
    const until = Date.now() + ms;
    const added: RequestPart[] = newItems.size
      ? [{ scope, user, items: [...newItems], token, until, isRepeated: false, ...(known && { known }) }]
      : [];

    const earlierTokens = new Set(earlier.map((part) => part.token));
    const stored = read().map((request) =>
      earlierTokens.has(request.token) ? { ...request, isRepeated: true } : request,
    );
    write([...stored, ...added]);
    return [...earlier, ...added];
  },

  /** `begin` for a request with one item. */
  beginOne: (scope: string, item: string, options?: NewRequest): RequestPart =>
    unansweredRequests.begin(scope, [item], options)[0]!,

  /** Keeps a request for as long as its result may still appear, even if it has just expired. */
  keep: (token: string, ms: number, more: Pick<UnansweredRequest, 'known'> = {}): void =>
    write(
      read().map((request) =>
        request.token === token ? { ...request, ...more, until: Date.now() + ms } : request,
      ),
    ),

  /**
   * Forgets a request if this response tells its outcome. A refusal does so only if it answers the only attempt: it says nothing
   * about others, which another window may have made.
   */
  settle(token: string, response: ApiResult, attempts: number): void {
    const isRepeated =
      attempts > 1 || read().some((request) => request.token === token && request.isRepeated);
    const hasSucceeded = response.error === undefined;
    const isRefused = !hasSucceeded && !isOutcomeUnknown(response);
    if (hasSucceeded || (isRefused && !isRepeated)) unansweredRequests.forget(token);
  },

  forget: (...tokens: readonly string[]): void =>
    write(read().filter(({ token }) => !tokens.includes(token))),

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

/** How long to wait for the result of an earlier request. Limited, because the device's clock may have been changed. */
export const remainingWaitMs = ({ until }: Pick<UnansweredRequest, 'until'>, maxMs = LATE_MS): number =>
  Math.min(maxMs, Math.max(0, until - Date.now()));
