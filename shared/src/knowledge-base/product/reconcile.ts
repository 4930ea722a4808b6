import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';

/** Stands for a task until the service lists it. */
export function createOptimisticKbTask(mode: 'build' | 'enrich', now = Date.now()): KbTask {
  const time = new Date(now).toISOString();
  return {
    taskId: `local-${mode}-${now}`,
    status: 'pending',
    stage: 'preparing',
    message: mode === 'enrich' ? '正在上传资料并准备整理' : '已提交，正在准备读取官网',
    mode,
    startedAt: time,
    updatedAt: time,
  };
}

export interface Submission {
  task: KbTask;
  /** The service has not answered yet. */
  isSending: boolean;
  /** Until then it is believed, even if the service does not list it. */
  heldUntil: number;
}

/** What remains of a submitted task once the service has told its latest one. */
export function reconcileOptimisticKbTask(
  submission: Submission | null,
  latest: KbTask | null | undefined,
  now: number,
): Submission | null {
  if (!submission) return null;
  const isRunning = isKbTaskInProgress(latest?.status);
  if (latest && isRunning) return { ...submission, task: latest };
  if (latest?.taskId === submission.task.taskId) return null;
  return submission.isSending || now < submission.heldUntil ? submission : null;
}

const OVERVIEW_POLL_MS = 4000;
/** While a task is expected that the service does not list yet. */
const PROBE_POLL_MS = 1500;
/** When the service is to be asked again, in milliseconds; null: not by itself. */
export function nextLoad(isRunning: boolean, expectingUntil: number, now: number): number | null {
  if (isRunning) return OVERVIEW_POLL_MS;
  return now < expectingUntil ? PROBE_POLL_MS : null;
}
