import { useCallback, useEffect, useRef, useState } from 'react';
import type { FailedResult } from '@/core/http';
import { useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useOnReturn } from '@/platform/use-on-return';
import { getKnowledgeBaseStatus, getKnowledgeBaseTasks } from '../api/client';
import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import { recordSubmittedKbTask, useSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore } from '../store';

const NEWEST = 20;
const TASKS_POLL_MS = 3000;
/** By then the service knows a task that it has accepted, or has forgotten it. */
const KNOWN_AFTER_LOOKS = 10;

/** The latest work on the knowledge base, followed for as long as some of it is going on. */
export function useTasks() {
  const directory = useKnowledgeBaseStore();
  const submitted = useSubmittedKbTask();
  const refusal = useRef<FailedResult | null>(null);
  const { data, failure, isLoading, retry } = useReading(['knowledge base', 'tasks'], async () => {
    const answer = await getKnowledgeBaseTasks(NEWEST, 0);
    refusal.current = answer.success ? null : answer;
    return answer;
  });
  const isListed = data?.items.some(({ taskId }) => taskId === submitted?.taskId) ?? false;
  const tasks: readonly KbTask[] = [...(submitted && !isListed ? [submitted] : []), ...(data?.items ?? [])];

  const awaited = submitted?.taskId;
  const [looked, setLooked] = useState({ for: awaited, times: 0 });
  const looks = looked.for === awaited ? looked.times : 0;
  const look = useCallback(async () => {
    await retry();
    setLooked((last) => ({ for: awaited, times: last.for === awaited ? last.times + 1 : 1 }));
  }, [retry, awaited]);

  // What was submitted here is shown from here until the service lists it, says that it is over, or has forgotten it.
  useEffect(() => {
    if (!submitted || !data) return;
    if (isListed) return recordSubmittedKbTask(directory, null);
    let isOver = false;
    void getKnowledgeBaseStatus(submitted.taskId).then((answer) => {
      const isUnknown = !answer.success && answer.status === 404 && looks >= KNOWN_AFTER_LOOKS;
      const hasEnded = answer.success && !isKbTaskInProgress(answer.data.status);
      if (!isOver && (hasEnded || isUnknown)) recordSubmittedKbTask(directory, null);
    });
    return () => void (isOver = true);
  }, [directory, submitted, data, isListed, looks]);

  const isRunning = tasks.some(({ status }) => isKbTaskInProgress(status));
  useRepeatedly(look, isRunning ? TASKS_POLL_MS : null);
  useOnReturn(retry);
  /** Reads again; gives why that failed, if it did. */
  const refresh = async () => ((await retry()) ? null : (refusal.current ?? { error: '', status: 500 }));
  return { tasks, failure, isLoading, refresh };
}
