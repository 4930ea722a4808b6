import type { BackgroundCheckQueue, BackgroundCheckRecord } from '../types';
import { isActiveRecord, isBeforeQueue } from './active';

type Queue = BackgroundCheckQueue | null | undefined;
type Records = readonly BackgroundCheckRecord[];

/** A task whose chat opens automatically when it starts. */
export interface PendingAutoOpen {
  taskId: number;
  chatId: number;
  /** The title of the chat's tab. */
  label: string;
}

const STARTED_TASK_STATUSES: readonly string[] = ['running', 'succeeded', 'partial', 'failed'];
const hasStarted = (status: string | null | undefined): boolean =>
  STARTED_TASK_STATUSES.includes(status ?? '');

const hasOtherActiveTaskInRecords = (taskId: number, records: Records): boolean =>
  records.some(
    (record) =>
      typeof record.task_id === 'number' &&
      record.task_id !== taskId &&
      !isBeforeQueue(record) &&
      isActiveRecord(record),
  );

/** Whether the chat of a new task opens immediately or only when the task starts. */
export function shouldOpenTaskChatImmediately({
  taskId,
  taskStatus,
  queueStatus,
  records,
}: {
  taskId: number;
  taskStatus: string;
  queueStatus: Queue;
  records: Records;
}): boolean {
  if (taskStatus === 'canceled') return false;
  if (hasStarted(taskStatus)) return true;
  const queued = queueStatus?.tasks.find((task) => task.task_id === taskId);
  if (queued)
    return queued.status === 'running' || (queued.companies_ahead === 0 && queued.queue_position <= 1);
  return queueStatus?.active_task_count === 0 || !hasOtherActiveTaskInRecords(taskId, records);
}

interface AutoOpenDecision {
  open: PendingAutoOpen[];
  /** Cancelled tasks, whose chats will not open. */
  dropIds: number[];
  /** Tasks missing in both queue and records, so that their status must be loaded. */
  verify: PendingAutoOpen[];
  remaining: PendingAutoOpen[];
}

/** Decides for each pending task what to do, based on the current queue and records. */
export function resolvePendingAutoOpenTasks(
  pending: readonly PendingAutoOpen[],
  queue: Queue,
  records: Records,
): AutoOpenDecision {
  const decision: AutoOpenDecision = { open: [], dropIds: [], verify: [], remaining: [] };
  for (const entry of pending) {
    const queued = queue?.tasks.find((task) => task.task_id === entry.taskId);
    const own = records.filter((record) => record.task_id === entry.taskId);
    const isRunning =
      queued?.status === 'running' ||
      own.some((record) => record.status === 'running' || hasStarted(record.task_status));
    if (isRunning) decision.open.push(entry);
    else if (own.length && own.every((record) => record.task_status === 'canceled'))
      decision.dropIds.push(entry.taskId);
    else if (queue && !queued) decision.verify.push(entry);
    else decision.remaining.push(entry);
  }
  return decision;
}
