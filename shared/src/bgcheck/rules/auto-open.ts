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
  const queuedTask = queueStatus?.tasks.find((task) => task.task_id === taskId);
  if (queuedTask)
    return (
      queuedTask.status === 'running' || (queuedTask.companies_ahead === 0 && queuedTask.queue_position <= 1)
    );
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
    const queuedTask = queue?.tasks.find((task) => task.task_id === entry.taskId);
    const taskRecords = records.filter((record) => record.task_id === entry.taskId);
    const isRunning =
      queuedTask?.status === 'running' ||
      taskRecords.some((record) => record.status === 'running' || hasStarted(record.task_status));
    if (isRunning) decision.open.push(entry);
    else if (taskRecords.length && taskRecords.every((record) => record.task_status === 'canceled'))
      decision.dropIds.push(entry.taskId);
    else if (queue && !queuedTask) decision.verify.push(entry);
    else decision.remaining.push(entry);
  }
  return decision;
}
