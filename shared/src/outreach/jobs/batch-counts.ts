import type { OutreachPoolBatch, OutreachPoolBatchItem, PoolBatchAction } from '../model/pool-batch';

interface BatchItemCounts {
  succeeded: number;
  failed: number;
  notReady: number;
  pending: number;
}
/** The last known state of a batch. */
export interface OutreachPoolBatchResult extends Omit<BatchItemCounts, 'pending'> {
  /** Empty if the service has not accepted the batch. */
  batchId: string;
  action: PoolBatchAction;
  total: number;
  items: OutreachPoolBatchItem[];
  /** False if the service may still be processing it. */
  finished: boolean;
  /** Companies were left out because the current state could not be read, so the user can try again. */
  canRetry?: boolean;
  error?: string;
}

function countKeyOf({ item_status, ok }: OutreachPoolBatchItem): keyof BatchItemCounts {
  if (item_status === 'not_ready') return 'notReady';
  if (item_status === 'succeeded' || ok === true) return 'succeeded';
  return item_status === 'failed' || ok === false ? 'failed' : 'pending';
}
export const isItemPending = (item: OutreachPoolBatchItem): boolean => countKeyOf(item) === 'pending';
export function summarizeBatchItems(items: readonly OutreachPoolBatchItem[]): BatchItemCounts {
  const counts = { succeeded: 0, failed: 0, notReady: 0, pending: 0 };
  for (const item of items) counts[countKeyOf(item)] += 1;
  return counts;
}

/** The number of companies. Until the service reports it, the number that was submitted (`expected`). */
export const totalOf = ({ total, items }: Pick<OutreachPoolBatch, 'total' | 'items'>, expected = 0): number =>
  total || expected || items.length;

/** Whether there are items, and none is pending. */
export const areItemsDone = ({ items }: OutreachPoolBatch): boolean =>
  items.length > 0 && summarizeBatchItems(items).pending === 0;
/** Whether the service has ended the batch, or every company has a result. */
export function isBatchOver(batch: OutreachPoolBatch, expected?: number): boolean {
  if (batch.status === 'completed' || batch.status === 'failed') return true;
  return areItemsDone(batch) && batch.items.length >= totalOf(batch, expected);
}
