import type { ApiResult } from './api-result';
import {
  awaitResult,
  isLostOrRefused,
  isOutcomeUnknown,
  isResponseLost,
  LATE_MS,
  resolveOutcome,
} from './lost-response';
import { readBefore } from './read-before';
import { repeatUntilAnswered, type RetryPolicy } from './repeat';
import { KEPT_MS, lateMsOf, unansweredRequests, type RequestPart } from './unanswered-requests';

/** Finds the result of a change in what the service returns afterwards. */
export interface Finding<Data, State> {
  read: () => Promise<ApiResult<State>>;
  /** `isNew` tells whether a record did not exist before the change; it needs `idsOf`. */
  find: (state: State, isNew: (id: number | string) => boolean) => Data | undefined;
  /**
   * The ids of all records. They are read before the change too, so that an older record is not taken for its result. Needed if the
   * service refuses a duplicate.
   */
  idsOf?: (state: State) => readonly (number | string)[];
  /** The change is possible only once, and `find` cannot take an older record for its result. */
  isRefusedWhenMade?: boolean;
}

type Send<Data> = (token: string, policy?: RetryPolicy) => Promise<ApiResult<Data>>;

/** The changes that this page is making, by their tokens. */
const running = new Map<string, Promise<ApiResult>>();
/** Changes whose outcome this page could not learn, although it has waited for it. */
const awaited = new Set<string>();

/**
 * Makes a change that must not be made twice. It is stored on the device until its outcome is known, so that another press, also
 * after a restart, continues it. A press during the request gets the same result.
 *
 * @param scope what is changed, such as "POST /agents"
 */
export function carryOutOnce<Data, State>(
  scope: string,
  body: object | null,
  outcome: 'once' | Finding<Data, State>,
  send: Send<Data>,
): Promise<ApiResult<Data>> {
  const isFindable = outcome !== 'once';
  const [part] = unansweredRequests.begin(scope, [fingerprint(body)], isFindable ? {} : { ms: KEPT_MS });
  if (!part) throw new Error('A request has at least one item');
  const earlier = running.get(part.token);
  if (earlier) return earlier as Promise<ApiResult<Data>>;
  const run = isFindable ? sendOrFind(part, outcome, send) : sendWithToken(part, send);
  running.set(part.token, run);
  return run.finally(() => running.delete(part.token));
}

async function sendWithToken<Data>({ token }: RequestPart, send: Send<Data>): Promise<ApiResult<Data>> {
  let attempts = 0;
  const response = await send(token, (attempt, timeout) =>
    repeatUntilAnswered(() => {
      attempts += 1;
      return attempt();
    }, timeout),
  );
  unansweredRequests.settle(token, response, attempts);
  return response;
}

/** Returns the result of an earlier attempt if there is one; otherwise sends the change. */
async function sendOrFind<Data, State>(
  part: RequestPart,
  { read, find, idsOf, isRefusedWhenMade = false }: Finding<Data, State>,
  send: Send<Data>,
): Promise<ApiResult<Data>> {
  const { token, isRepeated } = part;
  let { known } = part;
  const findNew = (state: State) => find(state, (id) => !known?.includes(String(id)));
  // With `idsOf`, a change without `known` was never sent.
  if (isRepeated && (known || !idsOf)) {
    const earlier = await awaitResult(read, findNew, awaited.has(token) ? 0 : lateMsOf(part));
    if (earlier !== undefined) {
      unansweredRequests.forget(token);
      return { data: earlier, status: 200 };
    }
  }
  if (idsOf && !known) {
    const before = await readBefore(read);
    if (before.error !== undefined) {
      unansweredRequests.forget(token);
      return before;
    }
    known = idsOf(before.data).map(String);
    unansweredRequests.keep(token, LATE_MS, { known });
  }
  // A refusal can be the response to a repetition, by the user or by the browser.
  const mayBeMadeIfRefused = isRepeated || isRefusedWhenMade || idsOf !== undefined;
  const response = await resolveOutcome(
    await send(token),
    read,
    findNew,
    mayBeMadeIfRefused ? isLostOrRefused : isResponseLost,
  );
  if (isOutcomeUnknown(response)) {
    awaited.add(token);
    unansweredRequests.keep(token, LATE_MS);
  } else unansweredRequests.forget(token);
  return response;
}

/** Short, because it is stored, and the same for the same content. */
function fingerprint(body: object | null): string {
  const text =
    body instanceof FormData
      ? JSON.stringify(
          [...body].map(([name, value]) => [name, value instanceof File ? fileKey(value) : value]),
        )
      : JSON.stringify(body);
  let [one, other] = [0xdeadbeef, 0x41c6ce57];
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    one = Math.imul(one ^ code, 2654435761);
    other = Math.imul(other ^ code, 1597334677);
  }
  return `${(one >>> 0).toString(36)}${(other >>> 0).toString(36)}${text.length.toString(36)}`;
}
const fileKey = ({ name, size, lastModified }: File) => `${name} ${size} ${lastModified}`;
