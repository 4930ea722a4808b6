import { useEffect } from 'react';
import { useReading } from '@/core/reading';
import { getKnowledgeBaseStatus, getKnowledgeBaseTasks } from '../api/client';
import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import { recordSubmittedKbTask, useSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore } from '../store';

const NEWEST = 20;
const TASKS_POLL_MS = 3000;

/** The latest work on the knowledge base, followed for as long as some of it is going on. */
export function useTasks() {
  const directory = useKnowledgeBaseStore();
  const submitted = useSubmittedKbTask();
  const { data, failure, isLoading, retry } = useReading(['knowledge base', 'tasks'], () =>
    getKnowledgeBaseTasks(NEWEST, 0),
  );
  const isListed = data?.items.some(({ taskId }) => taskId === submitted?.taskId) ?? false;
  const tasks: readonly KbTask[] = [...(submitted && !isListed ? [submitted] : []), ...(data?.items ?? [])];

  // What was submitted here is shown from here until the service lists it, or says that it is over.
  useEffect(() => {
    if (!submitted || !data) return;
    if (isListed) return recordSubmittedKbTask(directory, null);
    let isOver = false;
    void getKnowledgeBaseStatus(submitted.taskId).then((answer) => {
      if (isOver || !answer.success || isKbTaskInProgress(answer.data.status)) return;
      recordSubmittedKbTask(directory, null);
    });
    return () => void (isOver = true);
  }, [directory, submitted, data, isListed]);

  const isRunning = tasks.some(({ status }) => isKbTaskInProgress(status));
  useEffect(() => {
    if (!isRunning) return;
    let timer: ReturnType<typeof setTimeout>;
    let hasEnded = false;
    // One after the other: a slow answer is waited for.
    const plan = () => {
      timer = setTimeout(() => void retry().then(() => hasEnded || plan()), TASKS_POLL_MS);
    };
    plan();
    return () => {
      hasEnded = true;
      clearTimeout(timer);
    };
  }, [isRunning, retry]);
  return { tasks, failure, isLoading, retry };
}
