import type { ApiResult, FailedResult } from '@/core/http';
import { GATEWAY_TIMEOUT, isResponseLost, LATE_MS, readWithRetries } from '@/core/http/lost-response';
import { isStateUnknown, readBefore, STATE_UNKNOWN } from '@/core/http/read-before';
import {
  lateMsOf,
  unansweredRequests,
  type RequestPart,
  type UnansweredRequest,
} from '@/core/http/unanswered-requests';
import { reasonOf, toUserMessage } from '@/core/errors';
import { poll } from '@/core/http/poll';
import { acceptOutreachPoolBatch, listOutreachPoolBatches } from '../calls/batches';
import type { OutreachPoolBatch, OutreachPoolBatchRequest } from '../model/pool-batch';
import {
  isBatchOver,
  isItemPending,
  isSettled,
  summarizeBatchItems,
  totalOf,
  type OutreachPoolBatchResult,
} from './batch-counts';

const DEFAULT_POLL_MS = 1500;
const MAX_POLLS = 400;
/** Number of consecutive lists without the batch after which it counts as ended. */
const MAX_MISSES = 5;
/** Tolerated failures: a wrong error would lead the user to send the mails again. */
const FAILURES_ALLOWED = 4;
/** A service restart takes up to a minute, during which the same companies must not be offered again. */
const READ_FAILURES_ALLOWED = 40;
/** Not worded as a failure, since the user would send the mails again. */
const PROGRESS_UNAVAILABLE = '暂时读不到批量进度，操作仍在后台继续，请稍后刷新查看';
const UNKNOWN_END = '批量进度已中断，请刷新后确认结果';

interface PoolBatchOptions {
  /** Stops polling; the service continues its work. */
  signal?: AbortSignal;
  onProgress?: (batch: OutreachPoolBatch) => void;
  /** Called before a longer wait for the result of an earlier request. */
  onLate?: () => void;
  intervalMs?: number;
}
/** The last known batch, and the number of lists without it since. */
interface LastSeen {
  batch: OutreachPoolBatch;
  misses: number;
}

/** Polls a batch until it ends. Rejects with an "AbortError" if aborted; everything else is a result. */
async function pollOutreachPoolBatch(
  agentId: number,
  accepted: OutreachPoolBatch,
  expected: number,
  { signal, onProgress, intervalMs = DEFAULT_POLL_MS }: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult> {
  let lastSeen: LastSeen = { batch: accepted, misses: 0 };
  let isFirst = true;
  async function readProgress(): Promise<ApiResult<LastSeen>> {
    // A short batch may have ended by the time it is accepted.
    if (!isFirst) {
      const list = await listOutreachPoolBatches(agentId);
      if (list.error !== undefined) return list;
      const listedBatch = list.data.items.find(({ batch_id }) => batch_id === accepted.batch_id);
      lastSeen = listedBatch
        ? { batch: listedBatch, misses: 0 }
        : { ...lastSeen, misses: lastSeen.misses + 1 };
    }
    isFirst = false;
    if (!lastSeen.misses) onProgress?.(lastSeen.batch);
    return { data: lastSeen, status: 200 };
  }
  const isLost = ({ batch, misses }: LastSeen) => misses >= MAX_MISSES || (misses > 0 && isSettled(batch));
  const run = await poll({
    request: readProgress,
    hasEnded: (seen) => isLost(seen) || isBatchOver(seen.batch, expected),
    intervalMs,
    maxRequests: MAX_POLLS + 1,
    maxFailures: READ_FAILURES_ALLOWED,
    ...(signal ? { signal } : {}),
  });
  if (run.end === 'aborted') throw new DOMException('Aborted', 'AbortError');

  const { batch, misses } = lastSeen;
  const { pending: _, ...listed } = summarizeBatchItems(batch.items);
  // Successful items may be missing from the list but counted.
  const counts = { ...listed, succeeded: Math.max(listed.succeeded, batch.succeeded) };
  const result = {
    batchId: batch.batch_id,
    action: batch.action,
    total: totalOf(batch, expected),
    ...counts,
    items: batch.items,
    finished: run.end === 'done',
  };
  if (run.end === 'failed' && isResponseLost(run.failure)) return { ...result, error: PROGRESS_UNAVAILABLE };
  if (run.end === 'failed') {
    const error = toUserMessage(run.failure, { fallback: '查询批量进度失败' }).message;
    return { ...result, error: error || '查询批量进度失败' };
  }
  if (run.end === 'timeout') return { ...result, error: '批量操作超时，请稍后刷新查看' };
  // Also applies if the batch disappeared before it listed any company.
  if (misses && !isSettled(batch)) {
    const failed = result.total - counts.succeeded - counts.notReady;
    return { ...result, failed, error: UNKNOWN_END };
  }
  if (batch.status === 'failed') return { ...result, error: batch.error || '批量操作失败' };
  // The batch has ended, but some companies have no result.
  const missingCount = result.total - counts.succeeded - counts.failed - counts.notReady;
  return missingCount > 0 ? { ...result, error: UNKNOWN_END } : result;
}

/** An assistant's companies that are pending in any batch, including those of other windows and colleagues. */
export async function readCompaniesInBatches(agentId: number): Promise<ApiResult<number[]>> {
  const list = await readBefore(() => listOutreachPoolBatches(agentId));
  if (list.error !== undefined) return list;
  const open = list.data.items.filter((batch) => !isBatchOver(batch, 0)).flatMap(({ items }) => items);
  return { ...list, data: open.filter(isItemPending).map(({ company_basic_id }) => company_basic_id) };
}

const matchesRequest =
  ({ action, company_basic_ids: ids }: OutreachPoolBatchRequest) =>
  (batch: OutreachPoolBatch): boolean =>
    batch.action === action &&
    (batch.items.length
      ? batch.items.some(({ company_basic_id }) => ids.includes(company_basic_id))
      : batch.total === ids.length);

const scopeOf = (agentId: number, { company_basic_ids: _, ...action }: OutreachPoolBatchRequest): string =>
  `batch ${agentId} ${JSON.stringify(action)}`;
const isResultOf =
  (request: OutreachPoolBatchRequest, { known }: UnansweredRequest) =>
  (batch: OutreachPoolBatch): boolean =>
    matchesRequest(request)(batch) && !known?.includes(batch.batch_id);

/** Looks for the batch of a request without a response. Null if the list cannot be read. */
async function findAccepted(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
  { signal, intervalMs = DEFAULT_POLL_MS }: PoolBatchOptions,
  waitMs = 0,
): Promise<{ batch?: OutreachPoolBatch | undefined } | null> {
  const find = (items: readonly OutreachPoolBatch[]) => items.find(isResultOf(request, part));
  const run = await poll({
    request: () => listOutreachPoolBatches(agentId),
    hasEnded: ({ items }) => !waitMs || find(items) !== undefined,
    intervalMs,
    maxRequests: FAILURES_ALLOWED + 1 + waitMs / intervalMs,
    maxFailures: FAILURES_ALLOWED,
    ...(signal ? { signal } : {}),
  });
  if (run.end === 'aborted') throw new DOMException('Aborted', 'AbortError');
  const list = run.end === 'done' ? run.result : run.lastResult;
  return list && run.end !== 'failed' ? { batch: find(list.items) } : null;
}

/**
 * Submits a batch, or finds the one that an earlier attempt has started: a second one would send the next mails. Null: it is
 * unknown whether the batch was accepted.
 */
async function accept(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
  options: PoolBatchOptions,
): Promise<ApiResult<OutreachPoolBatch> | null> {
  if (part.isRepeated) options.onLate?.();
  const earlier = part.isRepeated ? await findAccepted(agentId, request, part, options, lateMsOf(part)) : {};
  if (!earlier) return STATE_UNKNOWN;
  const response = earlier.batch
    ? { data: earlier.batch, status: 200 }
    : await acceptOutreachPoolBatch(agentId, request, part.token);
  if (response.status === GATEWAY_TIMEOUT) unansweredRequests.keep(part.token, LATE_MS);
  else unansweredRequests.forget(part.token);
  if (!isResponseLost(response)) return response;
  const accepted = await findAccepted(agentId, request, part, options);
  if (!accepted?.batch) return accepted && response;
  unansweredRequests.forget(part.token);
  return { data: accepted.batch, status: 200 };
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
  // The user sees their results now, so that equal requests are new ones.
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
  const { company_basic_ids: ids } = request;
  const before = await readBefore(() => listOutreachPoolBatches(agentId));
  if (before.error !== undefined) return refusedResult(request, before);
  options.signal?.throwIfAborted();
  const ended = before.data.items.filter((batch) => isBatchOver(batch, ids.length));
  const known = ended.map(({ batch_id }) => batch_id);
  const results: OutreachPoolBatchResult[] = [];
  for (const part of unansweredRequests.begin(scopeOf(agentId, request), ids.map(String), {
    known,
  }))
    results.push(
      await runPart(agentId, { ...request, company_basic_ids: part.items.map(Number) }, part, options),
    );
  return results.reduce(joinResults);
}

async function runPart(
  agentId: number,
  request: OutreachPoolBatchRequest,
  part: RequestPart,
  options: PoolBatchOptions,
): Promise<OutreachPoolBatchResult> {
  const accepted = await accept(agentId, request, part, options);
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
  return isStateUnknown(failure) ? { ...refused, isStopped: true } : refused;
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
