import { pause } from '@/platform/pause';
import type { ApiResult, FailedResult } from './api-result';

type Outcome = Pick<FailedResult, 'status' | 'errorCode'> & { error?: string | undefined };

/** Calls about prospects say so with status 0. */
export const isUnconfirmed = ({ error, status }: Outcome): boolean =>
  error !== undefined && (status >= 500 || status === 0);

/**
 * The request may have been carried out, but nobody knows: its answer did not arrive, or it says that all is well and holds
 * nothing of what was asked for.
 */
export const isResponseLost = (answer: Outcome): boolean =>
  isUnconfirmed(answer) ||
  (answer.error !== undefined && answer.status < 300 && answer.errorCode === undefined);

/** Answers that another attempt will not change; signing in, time-outs and overload pass. */
export const isPermanentRefusal = (status: number): boolean =>
  status >= 400 && status < 500 && ![401, 408, 425, 429].includes(status);

/**
 * After an earlier attempt was lost: whether the outcome is still unknown. A passing refusal says nothing about that attempt,
 * so the key of the request has to be kept.
 */
export const isOutcomeUnknown = (answer: Outcome): boolean =>
  isResponseLost(answer) ||
  (answer.error !== undefined && answer.status >= 400 && !isPermanentRefusal(answer.status));

/** The answer to a deletion: what another window has deleted before is gone as well. */
export const missingAsDeleted = (answer: ApiResult): ApiResult =>
  answer.status === 404 ? { data: undefined, status: 204 } : answer;

/** A line that was cut is rarely back at once. */
const LOOK_AGAIN_AFTER_MS = [1000, 2000, 3000];

/** Asks for as long as a cut usually lasts: what a change has led to, where only a new reading can show it. */
export async function readWithRetries<Data>(read: () => Promise<ApiResult<Data>>): Promise<ApiResult<Data>> {
  let now = await read();
  for (const delay of LOOK_AGAIN_AFTER_MS) {
    if (!isUnconfirmed(now)) break;
    await pause(delay);
    now = await read();
  }
  return now;
}

/**
 * What came of a change. Where the answer was lost, `find` looks for it in how things stand now: made once more, it would be
 * there twice, be refused as taken or be paid for again. `isInDoubt` names refusals too that may mean it was made before.
 */
export async function resolveOutcome<Data, Now>(
  answer: ApiResult<Data>,
  read: () => Promise<ApiResult<Now>>,
  find: (now: Now) => Data | undefined,
  isInDoubt: (answer: Outcome) => boolean = isResponseLost,
): Promise<ApiResult<Data>> {
  if (!isInDoubt(answer)) return answer;
  const now = await readWithRetries(read);
  const found = now.error === undefined ? find(now.data) : undefined;
  return found === undefined ? answer : { data: found, status: 200 };
}
