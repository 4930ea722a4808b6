import { reasonOf } from '@/core/errors';
import type { ApiResult, FailedResult } from '@/core/http';
import { readWithRetries } from '@/core/http/lost-response';
import { isSafeToRetry, readBeforeAction } from '@/core/http/read-before-action';
import { unansweredRequests, type RequestPart } from '@/core/http/unanswered-requests';
import { listOutreachPoolBatches } from '../calls/batches';
import type { OutreachPoolBatchRequest } from '../model/pool-batch';
import { isBatchOver, isItemPending, type OutreachPoolBatchResult } from './batch-counts';
import {
  pollOutreachPoolBatch,
  PROGRESS_UNAVAILABLE,
  UNKNOWN_END,
  type PoolBatchOptions,
} from './follow-batch';
import { isResultOf, matchesRequest, scopeOf, submitBatch } from './submit-batch';

/** An assistant's companies that are pending in any batch, including those of other windows and colleagues. */
export async function readCompaniesInBatches(agentId: number): Promise<ApiResult<number[]>> {
  const list = await readBeforeAction(() => listOutreachPoolBatches(agentId));
  if (list.error !== undefined) return list;
  const open = list.data.items.filter((batch) => !isBatchOver(batch)).flatMap(({ items }) => items);
  return { ...list, data: open.filter(isItemPending).map(({ company_basic_id }) => company_basic_id) };
}

/** Follows a batch submitted before a restart. Null if it has ended or was never accepted. */
export async function resumeOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  options: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult | null> {
  const total = request.company_basic_ids.length;
  const list = await readWithRetries(() => listOutreachPoolBatches(agentId));
  if (list.error !== undefined) return emptyResult(request, PROGRESS_UNAVAILABLE, false);
  // If a request stayed stored although its batch is known, the next equal one would count as its repetition.
  for (const earlier of unansweredRequests.of(scopeOf(agentId, request)))
    if (list.data.items.some(isResultOf(request, earlier))) unansweredRequests.forget(earlier.token);
  const runningBatch = list.data.items.find(
    (batch) => matchesRequest(request)(batch) && !isBatchOver(batch, total),
  );
  return runningBatch ? pollOutreachPoolBatch(agentId, runningBatch, total, options) : null;
}

/** Runs one action for several companies of an assistant and waits until it ends. */
export async function runOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  options: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult> {
  const ids = request.company_basic_ids;
  const before = await readBeforeAction(() => listOutreachPoolBatches(agentId));
  if (before.error !== undefined) return refusedResult(request, before);
  // If the response is lost, a batch that had ended before cannot be the one submitted now.
  const endedBefore = before.data.items.filter((batch) => isBatchOver(batch, ids.length));
  const known = endedBefore.map(({ batch_id }) => batch_id);
  // Companies of an earlier request without a response are sent separately, with the token of that request.
  const parts = unansweredRequests.begin(scopeOf(agentId, request), ids.map(String), { known });
  const results: OutreachPoolBatchResult[] = [];
  for (const part of parts) {
    const partRequest = { ...request, company_basic_ids: part.items.map(Number) };
    results.push(await runPart(agentId, partRequest, part, options));
  }
  return results.reduce(joinResults);
}

async function runPart(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
  options: PoolBatchOptions,
): Promise<OutreachPoolBatchResult> {
  const accepted = await submitBatch(agentId, request, part);
  if (!accepted) return emptyResult(request, UNKNOWN_END, false);
  if (accepted.error !== undefined) return refusedResult(request, accepted);
  return pollOutreachPoolBatch(agentId, accepted.data, part.items.length, options);
}

const joinResults = (
  one: OutreachPoolBatchResult,
  other: OutreachPoolBatchResult,
): OutreachPoolBatchResult => ({
  ...one,
  ...other,
  total: one.total + other.total,
  succeeded: one.succeeded + other.succeeded,
  failed: one.failed + other.failed,
  notReady: one.notReady + other.notReady,
  items: [...one.items, ...other.items],
  finished: one.finished && other.finished,
});

function refusedResult(request: OutreachPoolBatchRequest, failure: FailedResult): OutreachPoolBatchResult {
  const refused = emptyResult(request, reasonOf(failure, '批量操作受理失败'), true);
  return isSafeToRetry(failure) ? { ...refused, canRetry: true } : refused;
}

const emptyResult = (
  { action, company_basic_ids: { length: total } }: OutreachPoolBatchRequest,
  error: string,
  finished: boolean,
): OutreachPoolBatchResult => ({
  batchId: '',
  action,
  total,
  succeeded: 0,
  failed: finished ? total : 0,
  notReady: 0,
  items: [],
  finished,
  error,
});
