import { reasonOf } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { poll } from '@/core/http/poll';
import { generatePoolFillReview, getPoolFillGenerateStatus } from '../calls/batches';
import type { PoolFillStatus } from '../model/pool-batch';

const POLL_MS = 2000;
const MAX_POLLS = 480;
/** The number of consecutive failed requests that do not end the polling. */
const MAX_FAILURES = 4;
const FAILED = '补池推荐失败';
const TIMED_OUT = '补池推荐超时，请稍后刷新查看';

export interface OutreachPoolFillResult {
  status: 'done' | 'failed' | 'timeout';
  /** Why the service skipped the search; empty if it did not. */
  skippedReason: string;
  recommendedCount: number;
  /** Set unless `status` is "done". */
  error?: string | undefined;
}

const isOver = ({ status }: PoolFillStatus) => status === 'done' || status === 'failed';

const outcomeOf = (fill: Partial<PoolFillStatus>) => ({
  skippedReason: fill.skipped_reason?.trim() ?? '',
  recommendedCount: Number(fill.recommended_count) || 0,
});
const errorOf = (fill: Partial<PoolFillStatus>, fallback: string) =>
  fill.error?.description?.trim() || fallback;

const endResult = (fill: PoolFillStatus): OutreachPoolFillResult =>
  fill.status === 'done'
    ? { status: 'done', ...outcomeOf(fill) }
    : { status: 'failed', ...outcomeOf(fill), error: errorOf(fill, FAILED) };
const requestFailure = (failure: FailedResult): OutreachPoolFillResult => ({
  status: 'failed',
  skippedReason: '',
  recommendedCount: 0,
  error: reasonOf(failure, FAILED),
});

/** Follows a running search for companies. */
export async function pollPoolFill(agentId: number): Promise<OutreachPoolFillResult> {
  const run = await poll({
    request: () => getPoolFillGenerateStatus(agentId),
    hasEnded: isOver,
    intervalMs: POLL_MS,
    maxRequests: MAX_POLLS,
    maxFailures: MAX_FAILURES,
  });
  if (run.end === 'done') return endResult(run.result);
  if (run.end === 'failed') return requestFailure(run.failure);
  const { lastResult = {} } = run;
  return { status: 'timeout', ...outcomeOf(lastResult), error: errorOf(lastResult, TIMED_OUT) };
}

/** Starts a search for companies that fit the pool and waits until it ends. */
export async function runPoolFill(agentId: number): Promise<OutreachPoolFillResult> {
  const started = await generatePoolFillReview(agentId);
  if (started.error !== undefined) return requestFailure(started);
  return isOver(started.data) ? endResult(started.data) : pollPoolFill(agentId);
}
