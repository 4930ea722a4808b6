import { STATE_UNKNOWN } from '@/core/http/read-before-action';
import type { PoolBatchToast } from '../../jobs/batch-toast';

/** The result of one part of a batch: the companies of one assistant. */
export interface PartOutcome {
  companies: number;
  succeeded: number;
  /** The service is still processing it in the background. */
  isPending?: boolean;
  /** Nothing was sent because the current state could not be read. */
  canRetry?: boolean;
  toast: PoolBatchToast;
}

export const unsentOutcome = (companies: number): PartOutcome => ({
  companies,
  succeeded: 0,
  canRetry: true,
  toast: { kind: 'error', message: STATE_UNKNOWN.error },
});

/**
 * Returns one notice for all parts. It reports success only if every company succeeded; companies that were not ready or have no
 * result count as failed.
 */
export function summarizeParts(outcomes: readonly PartOutcome[]): PoolBatchToast | null {
  const last = outcomes.at(-1);
  if (!last || outcomes.length === 1) return last?.toast ?? null;
  const sum = (field: 'companies' | 'succeeded') =>
    outcomes.reduce((total, outcome) => total + outcome[field], 0);
  const succeeded = sum('succeeded');
  const failed = sum('companies') - succeeded;
  const pending = outcomes.find(({ isPending }) => isPending);
  if (pending && succeeded)
    return { kind: 'warning', message: `完成 ${succeeded} 家，其余仍在处理或未成功，请稍后刷新查看` };
  if (pending) return pending.toast;
  if (!succeeded) return { kind: 'error', message: last.toast.message };
  return failed > 0
    ? { kind: 'warning', message: `完成 ${succeeded} 家，失败 ${failed} 家` }
    : { kind: 'success', message: `已处理 ${succeeded} 家公司` };
}

/**
 * Adds to the notice how many companies were left out because something has changed since the confirmation. In a notice of its own,
 * this would be replaced by the result.
 */
export function withSkipped(
  toast: PoolBatchToast | null,
  count: number,
  reason: string,
): PoolBatchToast | null {
  if (!count) return toast;
  const text = `已跳过 ${count} 家：${reason}`;
  if (!toast) return { kind: 'warning', message: text };
  return { kind: toast.kind === 'error' ? 'error' : 'warning', message: `${toast.message}；${text}` };
}
