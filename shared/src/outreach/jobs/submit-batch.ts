import type { ApiResult } from '@/core/http';
import { awaitResult, GATEWAY_TIMEOUT, isResponseLost, LATE_MS } from '@/core/http/lost-response';
import {
  awaitEarlier,
  unansweredRequests,
  type RequestPart,
  type UnansweredRequest,
} from '@/core/http/unanswered-requests';
import { CHANGE_TIMEOUT_MS } from '@/core/timeouts';
import { acceptOutreachPoolBatch, listOutreachPoolBatches } from '../calls/batches';
import type { OutreachPoolBatch, OutreachPoolBatchRequest } from '../model/pool-batch';

/** These must not wait long for an earlier attempt, since mails could go out meanwhile. Repeating them does no harm. */
const PREVENTS_MAILS: ReadonlySet<string> = new Set(['pause', 'human_takeover', 'return_to_sea']);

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

/**
 * Submits a batch, or finds the one that an earlier attempt has started: a second one would send the next mails. Null: a batch
 * was sent now, and it is unknown whether it was accepted.
 */
export async function submitBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
): Promise<ApiResult<OutreachPoolBatch> | null> {
  const read = () => listOutreachPoolBatches(agentId);
  const find = ({ items }: { items: readonly OutreachPoolBatch[] }) => items.find(isResultOf(request, part));
  const found = (batch: OutreachPoolBatch) => {
    unansweredRequests.forget(part.token);
    return { data: batch, status: 200 };
  };
  if (part.isRepeated) {
    const { result, failure } = await awaitEarlier(part, !PREVENTS_MAILS.has(request.action), read, find);
    if (failure) return failure;
    if (result) return found(result);
  }
  unansweredRequests.keep(part.token, CHANGE_TIMEOUT_MS);
  const response = await acceptOutreachPoolBatch(agentId, request, part.token);
  // After this status the service may still accept the batch.
  const isLate = response.status === GATEWAY_TIMEOUT;
  if (isLate) unansweredRequests.keep(part.token, LATE_MS);
  if (isResponseLost(response)) {
    const { state, result } = await awaitResult(read, find, isLate ? LATE_MS : 0);
    if (result) return found(result);
    if (state === 'unknown') {
      // Another press then looks for this batch before it submits one.
      unansweredRequests.keep(part.token, LATE_MS);
      return null;
    }
  }
  unansweredRequests.forget(part.token);
  return response;
}
