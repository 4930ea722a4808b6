import type { ApiResult } from '@/core/http';
import { isResponseLost, readWithRetries } from '@/core/http/lost-response';
import { isStateUnknown, readBefore } from '@/core/http/read-before';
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
/** A batch that the list has lost so many times in a row is gone. */
const MOST_MISSES = 5;
/** Mails go out while the list cannot be read for a moment: nobody is to hear that they failed, and send them again. */
const FAILURES_ALLOWED = 4;
/** A service that starts anew is away for up to a minute. Meanwhile the same companies must not be offered again. */
const UNSEEN_LOOKS_ALLOWED = 40;
/** Nothing has failed: whoever reads that it has sends the mails again. */
const OUT_OF_SIGHT = '暂时读不到批量进度，操作仍在后台继续，请稍后刷新查看';
const UNKNOWN_END = '批量进度已中断，请刷新后确认结果';

interface PoolBatchOptions {
  /** Aborting it ends the following, not the work of the service. */
  signal?: AbortSignal;
  onProgress?: (batch: OutreachPoolBatch) => void;
  intervalMs?: number;
}
/** The batch as last seen, and how often the list has missed it since. */
interface Sight {
  batch: OutreachPoolBatch;
  misses: number;
}

/** Rejects with an "AbortError" when it is aborted; everything else is a result. */
export async function pollOutreachPoolBatch(
  agentId: number,
  accepted: OutreachPoolBatch,
  expected: number,
  { signal, onProgress, intervalMs = DEFAULT_POLL_MS }: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult> {
  let sight: Sight = { batch: accepted, misses: 0 };
  let isFirst = true;
  async function look(): Promise<ApiResult<Sight>> {
    // Short work is over when it is accepted.
    if (!isFirst) {
      const list = await listOutreachPoolBatches(agentId);
      if (list.error !== undefined) return list;
      const found = list.data.items.find(({ batch_id }) => batch_id === accepted.batch_id);
      sight = found ? { batch: found, misses: 0 } : { ...sight, misses: sight.misses + 1 };
    }
    isFirst = false;
    if (!sight.misses) onProgress?.(sight.batch);
    return { data: sight, status: 200 };
  }
  const isLost = ({ batch, misses }: Sight) => misses >= MOST_MISSES || (misses > 0 && isSettled(batch));
  const run = await poll({
    ask: look,
    ended: (seen) => isLost(seen) || isBatchOver(seen.batch, expected),
    every: intervalMs,
    atMost: MAX_POLLS + 1,
    failuresAllowed: UNSEEN_LOOKS_ALLOWED,
    ...(signal ? { signal } : {}),
  });
  if (run.end === 'aborted') throw new DOMException('Aborted', 'AbortError');

  const { batch, misses } = sight;
  const { pending: _, ...listed } = summarizeBatchItems(batch.items);
  // Some that went well may be counted only.
  const counts = { ...listed, succeeded: Math.max(listed.succeeded, batch.succeeded) };
  const result = {
    batchId: batch.batch_id,
    action: batch.action,
    total: totalOf(batch, expected),
    ...counts,
    items: batch.items,
    finished: run.end === 'done',
  };
  if (run.end === 'failed' && isResponseLost(run.failure)) return { ...result, error: OUT_OF_SIGHT };
  if (run.end === 'failed') {
    const error = toUserMessage(run.failure, { fallback: '查询批量进度失败' }).message;
    return { ...result, error: error || '查询批量进度失败' };
  }
  if (run.end === 'timeout') return { ...result, error: '批量操作超时，请稍后刷新查看' };
  // Also one that was lost before it named a single company.
  if (misses && !isSettled(batch)) {
    const failed = result.total - counts.succeeded - counts.notReady;
    return { ...result, failed, error: UNKNOWN_END };
  }
  if (batch.status === 'failed') return { ...result, error: batch.error || '批量操作失败' };
  // It is said to be over, but not of all companies what became of them.
  const untold = result.total - counts.succeeded - counts.failed - counts.notReady;
  return untold > 0 ? { ...result, error: UNKNOWN_END } : result;
}

/** Companies of an assistant that the service still has to deal with, whoever has asked for it. */
export async function readCompaniesInWork(agentId: number): Promise<ApiResult<number[]>> {
  const list = await readBefore(() => listOutreachPoolBatches(agentId));
  if (list.error !== undefined) return list;
  const open = list.data.items.filter((batch) => !isBatchOver(batch, 0)).flatMap(({ items }) => items);
  return { ...list, data: open.filter(isItemPending).map(({ company_basic_id }) => company_basic_id) };
}

const isFor =
  ({ action, company_basic_ids: ids }: OutreachPoolBatchRequest) =>
  (batch: OutreachPoolBatch): boolean =>
    batch.action === action &&
    batch.total === ids.length &&
    batch.items.every(({ company_basic_id }) => ids.includes(company_basic_id));

/**
 * Hands a batch over. Where the answer was lost, the batch is looked for among those that were not there before: told as failed,
 * it would be started again, and the next mails would go out. Null: it is not known whether it was accepted.
 */
async function accept(
  agentId: number,
  request: OutreachPoolBatchRequest,
  { signal, intervalMs = DEFAULT_POLL_MS }: PoolBatchOptions,
): Promise<ApiResult<OutreachPoolBatch> | null> {
  const before = await readBefore(() => listOutreachPoolBatches(agentId));
  if (before.error !== undefined) return before;
  signal?.throwIfAborted();
  const accepted = await acceptOutreachPoolBatch(agentId, request);
  if (!isResponseLost(accepted)) return accepted;
  const isOver = (batch: OutreachPoolBatch) => isBatchOver(batch, request.company_basic_ids.length);
  const old = new Set(before.data.items.filter(isOver).map(({ batch_id }) => batch_id));
  const run = await poll({
    ask: () => listOutreachPoolBatches(agentId),
    ended: () => true,
    every: intervalMs,
    atMost: FAILURES_ALLOWED + 1,
    failuresAllowed: FAILURES_ALLOWED,
    ...(signal ? { signal } : {}),
  });
  if (run.end === 'aborted') throw new DOMException('Aborted', 'AbortError');
  if (run.end !== 'done') return null;
  const found = run.answer.items.find((batch) => isFor(request)(batch) && !old.has(batch.batch_id));
  return found ? { data: found, status: 200 } : accepted;
}

/** Follows a batch that was handed over before a restart. Null: it is over, or was never accepted. */
export async function resumeOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  options: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult | null> {
  const total = request.company_basic_ids.length;
  const list = await readWithRetries(() => listOutreachPoolBatches(agentId));
  if (list.error !== undefined) return nothingOf(request, OUT_OF_SIGHT, false);
  const found = list.data.items.find((batch) => isFor(request)(batch) && !isBatchOver(batch, total));
  return found ? pollOutreachPoolBatch(agentId, found, total, options) : null;
}

/** Has the service do one thing with many companies of one assistant, and waits for the end. */
export async function runOutreachPoolBatch(
  agentId: number,
  request: OutreachPoolBatchRequest,
  options: PoolBatchOptions = {},
): Promise<OutreachPoolBatchResult> {
  const total = request.company_basic_ids.length;
  const accepted = await accept(agentId, request, options);
  if (!accepted) return nothingOf(request, UNKNOWN_END, false);
  if (accepted.error === undefined) return pollOutreachPoolBatch(agentId, accepted.data, total, options);
  const refused = nothingOf(request, reasonOf(accepted, '批量操作受理失败'), true);
  return isStateUnknown(accepted) ? { ...refused, isStopped: true } : refused;
}

const nothingOf = (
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
