import type { BackgroundCheckQueue, BackgroundCheckSheetUpload } from '../types';

type Queue = BackgroundCheckQueue | null | undefined;

const toWholeNumber = (count: number): number => Math.max(0, Math.floor(count));

export function formatQueueHint(queue: Queue): string {
  if (!queue) return '队列状态暂不可用，提交时由服务端校验';
  const { used_companies: used, queue_limit: limit, remaining_companies: remaining } = queue;
  return remaining <= 0
    ? `队列已满 ${used}/${limit} 家，请等待已有任务完成或取消排队任务`
    : `背调队列 ${used}/${limit} 家 · 还可提交 ${remaining} 家`;
}

export const formatProspectQueueHint = (queue: Queue): string =>
  queue
    ? `同时最多 ${queue.queue_limit} 家，当前还可提交 ${queue.remaining_companies} 家`
    : '队列上限暂不可用，提交时由服务端校验';

export function queueImpactText(companyCount: number, queue: Queue): string {
  const count = toWholeNumber(companyCount);
  return queue
    ? `本次 ${count} 家，提交后队列 ${queue.used_companies + count}/${queue.queue_limit}`
    : `本次 ${count} 家，提交后由服务端校验队列上限`;
}

/** Whether the companies fit into the queue. If the queue is unknown, only the service decides. */
export function canSubmitByQueue(companyCount: number, queue: Queue): boolean {
  const count = toWholeNumber(companyCount);
  if (!count) return false;
  return !queue || (count <= queue.remaining_companies && count <= queue.task_company_limit);
}

/** The maximum number of rows of a table per task. */
export const maxRowsPerTask = (
  { submit_limit }: Pick<BackgroundCheckSheetUpload, 'submit_limit'>,
  queue: Queue,
): number => Math.min(submit_limit ?? Infinity, queue?.task_company_limit ?? Infinity);

/** Whether the companies do not fit into the queue now, but will after others are finished. */
export const fitsLater = (companyCount: number, queue: Queue): boolean =>
  queue ? companyCount > queue.remaining_companies && companyCount <= queue.queue_limit : false;

/** Like `Number`, but does not convert lists such as [18]. */
const toNumber = (value: unknown): number => (Array.isArray(value) ? Number.NaN : Number(value));

interface QueueCapacity {
  limit: number;
  used: number;
  requested: number;
  remaining: number;
}

/** Reads the numbers in the error of a full queue: a record, or the first complete one of a list. */
export function parseQueueCapacityDetails(details: unknown): QueueCapacity | null {
  for (const entry of Array.isArray(details) ? (details as unknown[]) : [details]) {
    if (typeof entry !== 'object' || entry === null) continue;
    const fields = entry as Partial<Record<keyof QueueCapacity, unknown>>;
    const capacity = {
      limit: toNumber(fields.limit),
      used: toNumber(fields.used),
      requested: toNumber(fields.requested),
      remaining: toNumber(fields.remaining),
    };
    if (Object.values(capacity).every(Number.isFinite)) return capacity;
  }
  return null;
}

export function formatQueueFullError(details: unknown, fallback?: string | null): string {
  const capacity = parseQueueCapacityDetails(details);
  if (!capacity) return fallback || '背调队列已满，请减少提交数量或等待已有任务完成';
  const { limit, used, requested, remaining } = capacity;
  return `队列已满：上限 ${limit} 家，当前已占用 ${used} 家，本次提交 ${requested} 家，还可提交 ${remaining} 家`;
}
