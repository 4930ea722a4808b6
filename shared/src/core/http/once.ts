import type { ApiResult } from './api-result';
import { isLostOrRefused, isOutcomeUnknown, isResponseLost, resolveOutcome } from './lost-response';
import { readBeforeAction } from './read-before-action';
import { repeatUntilAnswered, type RetryPolicy } from './repeat';
import { awaitEarlier, KEPT_MS, unansweredRequests, type RequestPart } from './unanswered-requests';

/** Finds the result of a change in what the service returns afterwards. */
export interface Finding<Data, State> {
  /** Whether making it twice costs points or sends mails. A press then waits longer for the result of an earlier one. */
  isCostly: boolean;
  read: () => Promise<ApiResult<State>>;
  /** `isNew` tells whether a record did not exist before the change; it needs `idsOf`. */
  find: (state: State, isNew: (id: number | string) => boolean) => Data | undefined;
  /** The ids of all records. They are read before the change too, so that an older record is not taken for its result. */
  idsOf?: (state: State) => readonly (number | string)[];
  /** The id of the result. Needed if `find` could take the result of another such change for this one's. */
  idOf?(result: Data): number | string;
  /** The service refuses to make the change twice, and `find` cannot take an older record for its result. */
  isRepetitionRefused?: boolean;
}

/** How long a change is sent again with its token. The code of a payment order is valid for two hours. */
const SAME_TOKEN_MS = 3_600_000;

type Send<Data> = (token?: string, policy?: RetryPolicy) => Promise<ApiResult<Data>>;

/** The changes that this page is making, by their tokens. Exported for simulated reloads. */
export const running = new Map<string, Promise<ApiResult>>();

/**
 * Makes a change that must not be made twice. It is stored on the device until its outcome is known, so that another press, also
 * after a restart, continues it. A press during the request gets the same result.
 *
 * @param scope what is changed, such as "POST /agents"
 * @param timeoutMs how long the service may take
 */
export function carryOutOnce<Data, State>(
  scope: string,
  body: object | null,
  outcome: 'once' | Finding<Data, State>,
  send: Send<Data>,
  timeoutMs: number,
): Promise<ApiResult<Data>> {
  const isFindable = outcome !== 'once';
  const request = unansweredRequests.beginOne(
    scope,
    fingerprint(body),
    isFindable ? {} : { ms: SAME_TOKEN_MS },
  );
  const { token } = request;
  const earlier = running.get(token);
  if (earlier) return earlier as Promise<ApiResult<Data>>;
  const run = isFindable ? sendOrFind(request, outcome, send, timeoutMs) : sendWithToken(token, send);
  running.set(token, run);
  return run.finally(() => running.delete(token));
}

/**
 * Returns a hash of the content, by which a repeated change is recognized. It is stored on the device: if an update changed the
 * algorithm, an unanswered payment could be made twice.
 */
function fingerprint(body: object | null): string {
  const text = JSON.stringify(
    body instanceof FormData
      ? [...body].map(([name, value]) => [name, value instanceof File ? describeFile(value) : value])
      : body,
  );
  let [one, other] = [0xdeadbeef, 0x41c6ce57];
  for (let index = 0; index < text.length; index += 1) {
    const code = text.charCodeAt(index);
    one = Math.imul(one ^ code, 2654435761);
    other = Math.imul(other ^ code, 1597334677);
  }
  return [one >>> 0, other >>> 0, text.length].map((part) => part.toString(36)).join('');
}
const describeFile = ({ name, size, lastModified }: File) => `${name} ${size} ${lastModified}`;

/** For a service that recognizes the token: sends the change until there is a response. */
async function sendWithToken<Data>(token: string, send: Send<Data>): Promise<ApiResult<Data>> {
  let attempts = 0;
  const repeatAndCount: RetryPolicy = (attempt, timeout) =>
    repeatUntilAnswered(() => {
      attempts += 1;
      return attempt();
    }, timeout);
  const response = await send(token, repeatAndCount);
  unansweredRequests.settle(token, response, attempts);
  return response;
}

/** Returns the result of an earlier attempt if there is one; otherwise sends the change, and looks for its result if necessary. */
async function sendOrFind<Data, State>(
  request: RequestPart,
  { isCostly, read, find, idsOf, idOf, isRepetitionRefused = false }: Finding<Data, State>,
  send: Send<Data>,
  timeoutMs: number,
): Promise<ApiResult<Data>> {
  const { scope, token, isRepeated } = request;
  /** The ids before the change was first sent. */
  let { known } = request;
  const findResult = (state: State) => {
    // Other changes may have learnt their results meanwhile.
    const others = unansweredRequests.get(token)?.known ?? known;
    return find(state, (id) => !others?.includes(String(id)));
  };
  const succeeded = (result: Data) => {
    unansweredRequests.forget(token);
    if (idOf) unansweredRequests.addKnown(scope, String(idOf(result)));
  };

  // With `idsOf`, the ids are stored before sending. Without, any earlier press may have sent the change.
  const mayHaveBeenSent = idsOf ? known !== undefined : isRepeated;
  if (mayHaveBeenSent) {
    const { result, failure } = await awaitEarlier(request, isCostly, read, findResult);
    if (failure) return failure;
    if (result !== undefined) {
      succeeded(result);
      return { data: result, status: 200 };
    }
  } else if (idsOf) {
    const before = await readBeforeAction(read);
    if (before.error !== undefined) {
      unansweredRequests.forget(token);
      return before;
    }
    known = idsOf(before.data).map(String);
  }
  // Later too, a costly change must not be made again without a look for its result.
  unansweredRequests.keep(token, timeoutMs, { known, ms: isCostly ? KEPT_MS : timeoutMs });

  // A refusal can mean that the change was made already: by an earlier press, or because browsers repeat requests. The latter is
  // assumed only if `find` cannot take an older record for the result.
  const isRefusalAmbiguous = isRepeated || isRepetitionRefused || idsOf !== undefined;
  const mayHaveSucceeded = isRefusalAmbiguous ? isLostOrRefused : isResponseLost;
  const response = await resolveOutcome(await send(), read, findResult, mayHaveSucceeded);
  if (response.error === undefined) succeeded(response.data);
  // The next press does not wait again.
  else if (isOutcomeUnknown(response)) unansweredRequests.keep(token, 0);
  else unansweredRequests.forget(token);
  return response;
}
