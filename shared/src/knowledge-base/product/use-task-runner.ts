import { useCallback, useEffect, useRef, useState } from 'react';
import { loadedData } from '@/core/reading';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { KbTask } from '../api/records';
import type { KbApiResult } from '../api/result';
import { isKbTaskInProgress } from '../api/task-state';
import { getSubmittedKbTask, recordSubmittedKbTask } from '../build/submitted-task';
import { useKbBuildGift } from '../build-gift';
import { useKnowledgeBaseStore } from '../store';
import { openKb } from '../view/navigate';
import {
  createOptimisticKbTask,
  nextPollDelay,
  reconcileOptimisticKbTask,
  type Submission,
} from './reconcile';
import type { ProductReadings } from './use-product-readings';

/** An accepted task is shown for this long, although the service does not list it yet. */
const OPTIMISTIC_TASK_HOLD_MS = 30_000;
/** For this long after a submission, the overview is polled to find the new task. */
const PROBE_WINDOW_MS = 45_000;

interface Submit<Data> {
  mode: 'build' | 'enrich';
  request: () => Promise<KbApiResult<Data>>;
  taskOf: (data: Data) => KbTask | null;
}

/**
 * Submits tasks for the knowledge base and tracks the current one: the submitted task until the service lists it, then
 * the listed one.
 */
export function useTaskRunner({ overview, space, rebuilds, sites }: ProductReadings) {
  const store = useKnowledgeBaseStore();
  // The first build is rewarded with a membership.
  const { refresh: refreshGift } = useKbBuildGift(true);
  const [submission, setSubmission] = useState<Submission | null>(null);
  const [expectingUntil, setExpectingUntil] = useState(0);
  const [isProgressOpen, setIsProgressOpen] = useState(false);

  const { retry: reloadOverview } = overview;
  const latestOverview = loadedData(overview);
  const [readSpace, readSites, readRebuilds] = [space.retry, sites.retry, rebuilds.retry];
  const reconcile = useCallback(
    (latest: KbTask | null | undefined) =>
      setSubmission((now) => reconcileOptimisticKbTask(now, latest, Date.now())),
    [],
  );
  useEffect(() => reconcile(latestOverview?.latestTask), [latestOverview, reconcile]);
  const refresh = useCallback(async () => {
    const response = await reloadOverview();
    // Also without changes in the overview, because `keepUntil` may have passed.
    if (response) reconcile(response.latestTask);
    return response;
  }, [reloadOverview, reconcile]);
  const expectTask = useCallback(() => setExpectingUntil(Date.now() + PROBE_WINDOW_MS), []);

  const task = submission?.task ?? latestOverview?.latestTask ?? null;
  const isRunning = isKbTaskInProgress(task?.status);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    let hasEnded = false;
    const schedule = () => {
      const wait = nextPollDelay(isRunning, expectingUntil, Date.now());
      if (wait !== null && !hasEnded) timer = setTimeout(() => void poll(), wait);
    };
    const poll = async () => {
      if (isRunning) void readSites();
      await refresh();
      schedule();
    };
    schedule();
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
    // A build changes the sites, and the first one the membership and the points.
    void readSites();
    void refreshGift();
    emitCrossPlatformEvent('credit_done');
  }, [isRunning, readSites, refreshGift]);

  const submit = useCallback(
    async <Data>({ mode, request, taskOf }: Submit<Data>): Promise<KbApiResult<Data>> => {
      setSubmission({ task: createOptimisticKbTask(mode), isSending: true, keepUntil: 0 });
      setIsProgressOpen(true);
      openKb({ view: 'overview' });
      const response = await request();
      if (!response.success) {
        setSubmission(null);
        setIsProgressOpen(false);
        return response;
      }
      const accepted = taskOf(response.data);
      // The list of builds shows it too.
      if (accepted) recordSubmittedKbTask(store, accepted);
      setSubmission((current) => ({
        task: accepted ?? current?.task ?? createOptimisticKbTask(mode),
        isSending: false,
        keepUntil: Date.now() + OPTIMISTIC_TASK_HOLD_MS,
      }));
      expectTask();
      await refresh();
      void readSpace();
      void readSites();
      void readRebuilds();
      emitCrossPlatformEvent('credit_done');
      void refreshGift();
      return response;
    },
    [store, refresh, refreshGift, readSpace, readSites, readRebuilds, expectTask],
  );
  return {
    task,
    isRunning,
    isSending: submission?.isSending ?? false,
    isProgressOpen,
    setIsProgressOpen,
    refresh,
    expectTask,
    submit,
    /** For requests that store their submitted task themselves. */
    submittedTask: () => getSubmittedKbTask(store),
  };
}
export type TaskRunner = ReturnType<typeof useTaskRunner>;
