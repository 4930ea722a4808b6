import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';

/** Creates a placeholder for a submitted task until the service lists it. */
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
  /** The request is still pending. */
  isSending: boolean;
  /** Until this time the task is shown even if the service does not list it. */
  keepUntil: number;
}

/** Updates a submitted task with the latest one that the service lists; null once the service's state applies. */
export function reconcileOptimisticKbTask(
  submission: Submission | null,
  latest: KbTask | null | undefined,
  now: number,
): Submission | null {
  if (!submission) return null;
  const isRunning = isKbTaskInProgress(latest?.status);
  if (latest && isRunning) return { ...submission, task: latest };
  if (latest?.taskId === submission.task.taskId) return null;
  return submission.isSending || now < submission.keepUntil ? submission : null;
}

const OVERVIEW_POLL_MS = 4000;
/** Used while waiting for a new task to be listed. */
const PROBE_POLL_MS = 1500;
/** Milliseconds until the next poll; null for none. */
export function nextPollDelay(isRunning: boolean, expectingUntil: number, now: number): number | null {
  if (isRunning) return OVERVIEW_POLL_MS;
  return now < expectingUntil ? PROBE_POLL_MS : null;
}
