import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { poll } from '@/core/http/poll';
import { generatePoolFillReview, getPoolFillGenerateStatus } from '../calls/batches';
import type { PoolFillStatus } from '../model/pool-batch';

const DEFAULT_POLL_MS = 2000;
const MAX_POLLS = 480;
const MAX_CONSECUTIVE_FAILURES = 5;
const DEFAULT_FAILURE = '补池推荐失败';

export interface OutreachPoolFillResult {
  status: 'done' | 'failed' | 'timeout';
  /** Why the service skipped the search; empty if it did not. */
  skippedReason: string;
  recommendedCount: number;
  /** Set unless `status` is "done". */
  error?: string | undefined;
}

const isOver = ({ status }: PoolFillStatus) => status === 'done' || status === 'failed';

function toResult(fill: PoolFillStatus, status: OutreachPoolFillResult['status']): OutreachPoolFillResult {
  const defaultError = status === 'timeout' ? '补池推荐超时，请稍后刷新查看' : DEFAULT_FAILURE;
  return {
    status,
    skippedReason: fill.skipped_reason?.trim() ?? '',
    recommendedCount: Number(fill.recommended_count) || 0,
    error: status === 'done' ? undefined : fill.error?.description?.trim() || defaultError,
  };
}
const failureResult = (failure: FailedResult): OutreachPoolFillResult => ({
  ...toResult({ status: 'failed' }, 'failed'),
  error: reasonOf(failure, DEFAULT_FAILURE),
});
const endResult = (fill: PoolFillStatus) => toResult(fill, fill.status === 'done' ? 'done' : 'failed');

/** Follows a running search for companies. */
export async function pollPoolFill(agentId: number): Promise<OutreachPoolFillResult> {
  const run = await poll({
    request: () => getPoolFillGenerateStatus(agentId),
    hasEnded: isOver,
    intervalMs: DEFAULT_POLL_MS,
    maxRequests: MAX_POLLS,
    maxFailures: MAX_CONSECUTIVE_FAILURES - 1,
  });
  if (run.end === 'done') return endResult(run.result);
  if (run.end === 'failed') return failureResult(run.failure);
  return toResult(run.lastResult ?? { status: 'in_progress' }, 'timeout');
}

/** Starts a search for companies that fit the pool and waits until it ends. */
export async function runPoolFill(agentId: number): Promise<OutreachPoolFillResult> {
  const started = await generatePoolFillReview(agentId);
  if (started.error !== undefined) return failureResult(started);
  return isOver(started.data) ? endResult(started.data) : pollPoolFill(agentId);
}
