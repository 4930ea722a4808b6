import { toUserMessage } from '@/core/errors';
import type { ApiResult, FailedResult } from '@/core/http';
import { isResponseLost } from '@/core/http/lost-response';
import { poll, type PollEnd } from '@/core/http/poll';
import { listOutreachPoolBatches } from '../calls/batches';
import type { OutreachPoolBatch } from '../model/pool-batch';
import {
  isBatchOver,
  areItemsDone,
  summarizeBatchItems,
  totalOf,
  type OutreachPoolBatchResult,
} from './batch-counts';

export const POLL_INTERVAL_MS = 1500;
const MAX_POLLS = 400;
/** Number of consecutive lists without the batch after which it counts as ended. */
const MAX_MISSES = 5;
/** A service restart takes up to a minute, during which the same companies must not be offered again. */
const READ_FAILURES_ALLOWED = 40;
/** Not worded as a failure, since the user would send the mails again. */
export const PROGRESS_UNAVAILABLE = '暂时读不到批量进度，操作仍在后台继续，请稍后刷新查看';
export const UNKNOWN_END = '批量进度已中断，请刷新后确认结果';

export interface PoolBatchOptions {
  /** Stops polling; the service continues its work. */
  signal?: AbortSignal;
  onProgress?: (batch: OutreachPoolBatch) => void;
  intervalMs?: number;
}
/** The last known batch, and the number of lists without it since. */
interface LastSeen {
  batch: OutreachPoolBatch;
  misses: number;
}

function progressErrorText(failure: FailedResult): string {
  if (isResponseLost(failure)) return PROGRESS_UNAVAILABLE;
  const fallback = '查询批量进度失败';
  return toUserMessage(failure, { fallback }).message || fallback;
}

/** Whether the service no longer lists the batch. If all its companies have a result, one list without it is enough. */
const hasDisappeared = ({ batch, misses }: LastSeen): boolean =>
  misses >= MAX_MISSES || (misses > 0 && areItemsDone(batch));

/** Polls a batch until it ends. Rejects with an "AbortError" if aborted; everything else is a result. */
export async function pollOutreachPoolBatch(
  agentId: number,
  accepted: OutreachPoolBatch,
  expected: number,
  { signal, onProgress, intervalMs = POLL_INTERVAL_MS }: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult> {
  let lastSeen: LastSeen = { batch: accepted, misses: 0 };
  let isFirst = true;
  async function readProgress(): Promise<ApiResult<LastSeen>> {
    // The first progress is the accepted batch itself: a short one may have ended already.
    if (isFirst) {
      isFirst = false;
      return { data: lastSeen, status: 200 };
    }
    const list = await listOutreachPoolBatches(agentId);
    if (list.error !== undefined) return list;
    const batch = list.data.items.find(({ batch_id }) => batch_id === accepted.batch_id);
    lastSeen = batch ? { batch, misses: 0 } : { ...lastSeen, misses: lastSeen.misses + 1 };
    return { data: lastSeen, status: 200 };
  }
  const run = await poll({
    request: readProgress,
    onResponse: ({ batch, misses }) => (misses ? undefined : onProgress?.(batch)),
    hasEnded: (seen) => hasDisappeared(seen) || isBatchOver(seen.batch, expected),
    intervalMs,
    maxRequests: MAX_POLLS + 1,
    maxFailures: READ_FAILURES_ALLOWED,
    signal,
  });
  if (run.end === 'aborted') throw new DOMException('Aborted', 'AbortError');
  return resultOf(run, lastSeen, expected);
}

function resultOf(
  run: Exclude<PollEnd<LastSeen>, { end: 'aborted' }>,
  { batch, misses }: LastSeen,
  expected: number,
): OutreachPoolBatchResult {
  const listed = summarizeBatchItems(batch.items);
  const { failed, notReady } = listed;
  // Successful items may be missing from the list but counted.
  const succeeded = Math.max(listed.succeeded, batch.succeeded);
  const total = totalOf(batch, expected);
  const result = {
    batchId: batch.batch_id,
    action: batch.action,
    total,
    succeeded,
    failed,
    notReady,
    items: batch.items,
    finished: run.end === 'done',
  };
  if (run.end === 'failed') return { ...result, error: progressErrorText(run.failure) };
  if (run.end === 'timeout') return { ...result, error: '批量操作超时，请稍后刷新查看' };

  const withoutResult = total - succeeded - failed - notReady;
  // The batch disappeared before all companies had a result.
  if (misses && !areItemsDone(batch))
    return { ...result, failed: failed + withoutResult, error: UNKNOWN_END };
  if (batch.status === 'failed') return { ...result, error: batch.error || '批量操作失败' };
  return withoutResult > 0 ? { ...result, error: UNKNOWN_END } : result;
}
