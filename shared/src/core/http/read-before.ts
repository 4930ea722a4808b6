import { isRecord } from '@/platform/is-record';
import { pause } from '@/platform/pause';
import type { ApiResult } from './api-result';
import { isResponseLost } from './lost-response';

const READ_AGAIN_AFTER_MS = 1000;

/** Nothing was sent, so this must not count as a lost answer: hence a status below 500. */
export const STATE_UNKNOWN = { error: '没有读到最新情况，未作任何更改，请重试', status: 412 };

/**
 * Reads the newest state before an action that depends on it: one that costs points, sends mails or overwrites data.
 * A reading that failed, or came without what was asked for, is repeated once. If that fails too, the caller must do nothing and
 * offer to try again.
 */
export async function readBefore<Data>(read: () => Promise<ApiResult<Data>>): Promise<ApiResult<Data>> {
  let now = await read();
  if (isResponseLost(now)) {
    await pause(READ_AGAIN_AFTER_MS);
    now = await read();
  }
  return isResponseLost(now) ? STATE_UNKNOWN : now;
}

/** The action was stopped because the newest state could not be read: it can be offered again as it is. */
export const isStateUnknown = (failure: unknown): boolean =>
  isRecord(failure) && failure['status'] === STATE_UNKNOWN.status;
