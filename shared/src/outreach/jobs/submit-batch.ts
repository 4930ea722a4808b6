import type { ApiResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import { poll } from '@/core/http/poll';
import { STATE_UNKNOWN } from '@/core/http/read-before-action';
import {
  remainingWaitMs,
  unansweredRequests,
  type RequestPart,
  type UnansweredRequest,
} from '@/core/http/unanswered-requests';
import { withWaitingNotice } from '@/core/http/waiting-notice';
import { CHANGE_TIMEOUT_MS } from '@/core/timeouts';
import { acceptOutreachPoolBatch, listOutreachPoolBatches } from '../calls/batches';
import type { OutreachPoolBatch, OutreachPoolBatchRequest } from '../model/pool-batch';
import { POLL_INTERVAL_MS, type PoolBatchOptions } from './follow-batch';

/** Tolerated failures: a wrong error would lead the user to send the mails again. */
const FAILURES_ALLOWED = 4;

/** The scope of an assistant's unanswered requests for this action, whose items are the ids of companies. */
export const scopeOf = (
  agentId: number,
  { company_basic_ids: _, ...action }: OutreachPoolBatchRequest,
): string => `batch ${agentId} ${JSON.stringify(action)}`;

/** Whether a batch has the action and some companies of the request. One that was just accepted may not list its companies yet. */
export const matchesRequest =
  ({ action, company_basic_ids: ids }: OutreachPoolBatchRequest) =>
  (batch: OutreachPoolBatch): boolean =>
    batch.action === action &&
    (batch.items.length
      ? batch.items.some(({ company_basic_id }) => ids.includes(company_basic_id))
      : batch.total === ids.length);

/** Whether a batch may have been started by this request: `known` has the batches that had ended before. */
export const isResultOf =
  (request: OutreachPoolBatchRequest, { known }: UnansweredRequest) =>
  (batch: OutreachPoolBatch): boolean =>
    matchesRequest(request)(batch) && !known?.includes(batch.batch_id);

/** Looks for the batch of a request without a response, once or for up to `waitMs`. Its data is undefined if there is none. */
async function findAccepted(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
  { signal, intervalMs = POLL_INTERVAL_MS }: PoolBatchOptions,
  waitMs = 0,
): Promise<ApiResult<OutreachPoolBatch | undefined>> {
  const find = (items: readonly OutreachPoolBatch[]) => items.find(isResultOf(request, part));
  const maxLists = 1 + waitMs / intervalMs;
  const run = await withWaitingNotice(() =>
    poll({
      request: () => listOutreachPoolBatches(agentId),
      hasEnded: ({ items }) => waitMs === 0 || find(items) !== undefined,
      intervalMs,
      maxRequests: maxLists + FAILURES_ALLOWED,
      maxFailures: FAILURES_ALLOWED,
      signal,
    }),
  );
  if (run.end === 'aborted') throw new DOMException('Aborted', 'AbortError');
  if (run.end === 'failed') return STATE_UNKNOWN;
  const list = run.end === 'done' ? run.result : run.lastResult;
  return list ? { data: find(list.items), status: 200 } : STATE_UNKNOWN;
}

/**
 * Submits a batch, or finds the one that an earlier attempt has started: a second one would send the next mails. Null: a batch
 * was sent now, and it is unknown whether it was accepted.
 */
export async function submitBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
  options: PoolBatchOptions,
): Promise<ApiResult<OutreachPoolBatch> | null> {
  const found = (batch: OutreachPoolBatch) => {
    unansweredRequests.forget(part.token);
    return { data: batch, status: 200 };
  };
  if (part.isRepeated) {
    const earlier = await findAccepted(agentId, request, part, options, remainingWaitMs(part, true));
    if (earlier.error !== undefined) return earlier;
    if (earlier.data) return found(earlier.data);
  }
  unansweredRequests.keep(part.token, CHANGE_TIMEOUT_MS);
  const response = await acceptOutreachPoolBatch(agentId, request, part.token);
  // After this status the service may still accept the batch.
  const isLate = response.status === GATEWAY_TIMEOUT;
  if (isLate) unansweredRequests.keep(part.token, LATE_MS);
  if (isResponseLost(response)) {
    const accepted = await findAccepted(agentId, request, part, options, isLate ? LATE_MS : 0);
    if (accepted.error !== undefined) {
      // Another press then looks for this batch before it submits one.
      unansweredRequests.keep(part.token, LATE_MS);
      return null;
    }
    if (accepted.data) return found(accepted.data);
  }
  unansweredRequests.forget(part.token);
  return response;
}
