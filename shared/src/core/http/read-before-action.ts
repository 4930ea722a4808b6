import { isRecord } from '@/platform/is-record';
import { pauseInSession } from '../session/current-session';
import type { ApiResult } from './api-result';
import { isResponseLost } from './lost-response';

const READ_AGAIN_AFTER_MS = 1000;

/** Its status is below 500, so that it does not count as a lost response: nothing was sent. */
export const STATE_UNKNOWN = { error: '没有读到最新情况，未作任何更改，请重试', status: 412 };

/**
 * Reads the latest state before an action that depends on it: one that costs points, sends mails or
 * overwrites data. Reads once more if no usable response arrives. If that fails too, the caller must do nothing
 * and offer to try again.
 */
export async function readBeforeAction<Data>(read: () => Promise<ApiResult<Data>>): Promise<ApiResult<Data>> {
  let current = await read();
  if (isResponseLost(current)) {
    await pauseInSession(READ_AGAIN_AFTER_MS);
    current = await read();
  }
  return isResponseLost(current) ? STATE_UNKNOWN : current;
}

/** Whether nothing was sent, because `readBeforeAction` has failed. Other failed actions may have been carried out, or are outdated. */
export const isSafeToRetry = (failure: unknown): boolean =>
  isRecord(failure) && failure['status'] === STATE_UNKNOWN.status;
