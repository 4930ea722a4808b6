import { useCallback, useEffect, useRef, useState } from 'react';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { KbTask } from '../api/records';
import type { KbApiResult } from '../api/result';
import { isKbTaskInProgress } from '../api/task-state';
import { getSubmittedKbTask, recordSubmittedKbTask } from '../build/submitted-task';
import { useKbBuildGift } from '../build-gift';
import { useKnowledgeBaseStore } from '../store';
import { openKb } from '../view/navigate';
import { createOptimisticKbTask, nextLoad, reconcileOptimisticKbTask, type Submission } from './reconcile';
import type { ProductReadings } from './use-product-readings';

const OPTIMISTIC_TASK_HOLD_MS = 30_000;
const PROBE_WINDOW_MS = 45_000;

interface Sending<Answer> {
  mode: 'build' | 'enrich';
  send: () => Promise<KbApiResult<Answer>>;
  taskOf: (answer: Answer) => KbTask | null;
}

/** What is being done to the knowledge base: as it was submitted here until the service lists it, then as listed. */
export function useWork({ overview, space, rebuilds, sites }: ProductReadings) {
  const directory = useKnowledgeBaseStore();
  const { refresh: refreshGift } = useKbBuildGift(true);
  const [submission, setSubmission] = useState<Submission | null>(null);
  const [expectingUntil, setExpectingUntil] = useState(0);
  const [isProgressOpen, setIsProgressOpen] = useState(false);

  const { data: known, retry: readOverview } = overview;
  const [readSpace, readSites, readRebuilds] = [space.retry, sites.retry, rebuilds.retry];
  const settle = useCallback(
    (latest: KbTask | null | undefined) =>
      setSubmission((now) => reconcileOptimisticKbTask(now, latest, Date.now())),
    [],
  );
  useEffect(() => settle(known?.latestTask), [known, settle]);
  const refresh = useCallback(async () => {
    const answer = await readOverview();
    // Also when nothing in it has changed: time may have run out.
    if (answer) settle(answer.latestTask);
    return answer;
  }, [readOverview, settle]);
  const expect = useCallback(() => setExpectingUntil(Date.now() + PROBE_WINDOW_MS), []);

  const task = submission?.task ?? known?.latestTask ?? null;
  const isRunning = isKbTaskInProgress(task?.status);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    let hasEnded = false;
    const plan = () => {
      const wait = nextLoad(isRunning, expectingUntil, Date.now());
      if (wait !== null && !hasEnded) timer = setTimeout(() => void load(), wait);
    };
    const load = async () => {
      if (isRunning) void readSites();
      await refresh();
      plan();
    };
    plan();
    return () => {
      hasEnded = true;
      clearTimeout(timer);
    };
  }, [isRunning, expectingUntil, refresh, readSites]);

  const wasRunning = useRef(isRunning);
  useEffect(() => {
    const hasEnded = wasRunning.current && !isRunning;
    wasRunning.current = isRunning;
    if (!hasEnded) return;
    // It leaves behind sites that were read and, the first time, a membership with points.
    void readSites();
    void refreshGift();
    emitCrossPlatformEvent('credit_done');
  }, [isRunning, readSites, refreshGift]);

  const submit = useCallback(
    async <Answer>({ mode, send, taskOf }: Sending<Answer>): Promise<KbApiResult<Answer>> => {
      setSubmission({ task: createOptimisticKbTask(mode), isSending: true, heldUntil: 0 });
      setIsProgressOpen(true);
      openKb({ view: 'overview' });
      const answer = await send();
      if (!answer.success) {
        setSubmission(null);
        setIsProgressOpen(false);
        return answer;
      }
      const accepted = taskOf(answer.data);
      if (accepted) recordSubmittedKbTask(directory, accepted);
      setSubmission((now) => ({
        task: accepted ?? now?.task ?? createOptimisticKbTask(mode),
        isSending: false,
        heldUntil: Date.now() + OPTIMISTIC_TASK_HOLD_MS,
      }));
      expect();
      await refresh();
      void readSpace();
      void readSites();
      void readRebuilds();
      emitCrossPlatformEvent('credit_done');
      void refreshGift();
      return answer;
    },
    [directory, refresh, refreshGift, readSpace, readSites, readRebuilds, expect],
  );
  return {
    task,
    isRunning,
    isSending: submission?.isSending ?? false,
    isProgressOpen,
    setIsProgressOpen,
    refresh,
    expect,
    submit,
    /** For what tells its task by itself. */
    submittedTask: () => getSubmittedKbTask(directory),
  };
}
export type Work = ReturnType<typeof useWork>;
