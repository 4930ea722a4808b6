/*
 * Combines the service's latest page of tasks with the task this client submitted last, which the
 * service may not list yet. While a task in the combined list is in progress, the list is read
 * again at an interval, and each round raises a counter. New data or a new count runs the effect
 * that asks the service about the submitted task and clears it from the shared store once it is no
 * longer needed. Clearing it removes the local entry on the next render.
 */
import { useCallback, useEffect, useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useOnReturn } from '@/platform/use-on-return';
import { getKnowledgeBaseStatus, getKnowledgeBaseTasks } from '../api/client';
import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import { recordSubmittedKbTask, useSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore } from '../store';

const PAGE_SIZE = 20;
const TASKS_POLL_MS = 3000;
/** After this many polls, a submitted task unknown to the service counts as lost. */
const MAX_UNKNOWN_POLLS = 10;

/** Reads the latest tasks and polls while one is running. */
export function useTasks() {
  const store = useKnowledgeBaseStore();
  const submitted = useSubmittedKbTask();
  const reading = useReading(['knowledge base', 'tasks'], () => getKnowledgeBaseTasks(PAGE_SIZE, 0));
  const { failure, isLoading, retry, lastFailure } = reading;
  const data = loadedData(reading);
  const isListed = data?.items.some(({ taskId }) => taskId === submitted?.taskId) ?? false;
  // The local copy goes first and drops out as soon as the service lists the same taskId, so the
  // task does not appear twice.
  const tasks: readonly KbTask[] = [...(submitted && !isListed ? [submitted] : []), ...(data?.items ?? [])];

  const submittedId = submitted?.taskId;
  const [polls, setPolls] = useState({ taskId: submittedId, count: 0 });
  // The count carries the id it belongs to. After a new submission it reads as 0 at once, without
  // a reset, so polls of the earlier task cannot make the new one count as lost.
  const pollCount = polls.taskId === submittedId ? polls.count : 0;
  const poll = useCallback(async () => {
    await retry();
    setPolls((last) => ({
      taskId: submittedId,
      count: last.taskId === submittedId ? last.count + 1 : 1,
    }));
  }, [retry, submittedId]);

  // The submitted task is shown until the service lists it, reports it as finished, or does not know it.
  useEffect(() => {
    if (!submitted || !data) return;
    if (isListed) return recordSubmittedKbTask(store, null);
    let isCancelled = false;
    void getKnowledgeBaseStatus(submitted.taskId).then((response) => {
      // A 404 is tolerated for the first ten polls. Other failures keep the task whatever the
      // count, since they do not show that it is gone.
      const isUnknown = !response.success && response.status === 404 && pollCount >= MAX_UNKNOWN_POLLS;
      const hasEnded = response.success && !isKbTaskInProgress(response.data.status);
      if (!isCancelled && (hasEnded || isUnknown)) recordSubmittedKbTask(store, null);
    });
    // Stops a late answer about an earlier submission from clearing a newer one.
    return () => void (isCancelled = true);
  }, [store, submitted, data, isListed, pollCount]);

  // Uses the combined list, so a fresh submission starts the polling before the service lists it.
  const isRunning = tasks.some(({ status }) => isKbTaskInProgress(status));
  useRepeatedly(poll, isRunning ? TASKS_POLL_MS : null);
  useOnReturn(retry);
  return { tasks, failure, isLoading, retry, lastFailure };
}
