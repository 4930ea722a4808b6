import { useEffect, useReducer, useRef, useState } from 'react';
import { STILL_ANSWERING } from '@/agents/model/run-chat';
import { useAgentContext } from '@/agents/store';
import { useStreamState } from '@/conversation/use-chat-messages';
import { useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useToast } from '@/design/theme';
import { isBusyState } from '@/conversation/stream-state';
import type { ChatId } from '@/conversation/types';
import { readChat } from '@/navigation/api';
import type { ContactsChoice } from '../changes';
import type { AudienceWorkspaceProps } from '../props';
import { computeAudienceBucketCounts, readAudienceReport, type AudienceReport } from './results';
import { FIRST_STATE, isRunning, runChatOf, step, type RunEvent, type RunState } from './run-state';

const RUNNING_POLL_MS = 5000;
const IDLE_POLL_MS = 20_000;
/** So long a run counts as started although the service does not tell of it. */
const OPTIMISTIC_RUN_TIMEOUT_MS = 90_000;
/** The list may not know of the run's end when it is read for the first time. */
const SECOND_LOOK_MS = 8000;

interface RunInputs extends Omit<AudienceWorkspaceProps, 'agentName'> {
  /** The chats of others cannot be asked for. */
  isOwn: boolean;
}

/** How the runs of one audience stand: read again and again, and changed by what is begun here. */
export function useRun({ agentId, autoOpenChatId, isOwn }: RunInputs) {
  const toast = useToast();
  const runAgent = useAgentContext((store) => store.runAgentHeadless);
  const [state, dispatch] = useReducer(step, FIRST_STATE);
  const [isStarting, setStarting] = useState(false);

  const latest = useRef<AudienceReport>(undefined);
  const { data: report, retry } = useReading(
    ['audience at work', agentId],
    () => readAudienceReport(agentId, () => latest.current),
    { discardOnClose: true },
  );
  useEffect(() => {
    latest.current = report;
  });
  if (autoOpenChatId !== null && autoOpenChatId !== state.handedChatId)
    dispatch({ type: 'handOver', chatId: autoOpenChatId });
  else if (report?.summary && report.summary !== state.summary)
    dispatch({ type: 'summary', summary: report.summary });

  const isAtWork = isRunning(state);
  const runChatId = runChatOf(state);
  if (useIsChatGone(isOwn ? runChatId : null)) dispatch({ type: 'chatGone', chatId: runChatId! });
  const runChatReplying = useStreamState(runChatId ?? -1, isBusyState) && runChatId !== null;
  // What is asked in the chat may begin a run too.
  const startBlocked = isAtWork || runChatReplying;
  useFreshReport(retry, startBlocked);
  useEndOfStart(state, runChatReplying, retry, dispatch);
  useListAfterRun(state);

  const counts = computeAudienceBucketCounts(state, report?.totals ?? {});

  /** Gives whether the question about the run is answered: what was refused can be tried again from there. */
  async function startAudienceRun(contactsChoice: ContactsChoice, leadCount: number): Promise<boolean> {
    if (startBlocked) {
      toast.error(STILL_ANSWERING);
      return true;
    }
    setStarting(true);
    dispatch({ type: 'start', baselineFoundCount: counts.current });
    const started = await runAgent(agentId, { contactsChoice, leadCount });
    dispatch(started === null ? { type: 'refused' } : { type: 'started', chatId: started });
    setStarting(false);
    if (started !== null) void retry();
    return started !== null;
  }
  return {
    state,
    dispatch,
    counts,
    /** False while nobody has told how many there are. */
    areCountsKnown: report !== undefined || isAtWork,
    total: report?.totals[state.bucket],
    isAtWork,
    runChatReplying,
    startBlocked,
    isStarting,
    runChatId,
    refreshWorkspace: retry,
    startAudienceRun,
  };
}
export type Run = ReturnType<typeof useRun>;

function useIsChatGone(chatId: ChatId | null): boolean {
  const id = Number(chatId);
  return useReading(chatId === null ? null : ['chat', id], () => readChat(id)).failure?.status === 404;
}

type Refresh = () => Promise<AudienceReport | undefined>;

/** Reads again and again, more often while something happens, and whenever somebody comes back to the window. */
function useFreshReport(refresh: Refresh, isBusy: boolean): void {
  useRepeatedly(refresh, isBusy ? RUNNING_POLL_MS : IDLE_POLL_MS);
  useEffect(() => {
    const look = () => {
      if (!document.hidden) void refresh();
    };
    document.addEventListener('visibilitychange', look);
    return () => document.removeEventListener('visibilitychange', look);
  }, [refresh]);
}

/** A run that was started here and of which the service never tells is none after a while. */
function useEndOfStart(
  { start }: RunState,
  isReplying: boolean,
  refresh: Refresh,
  dispatch: (event: RunEvent) => void,
): void {
  useEffect(() => {
    if (!start) return;
    const timer = setTimeout(() => {
      dispatch({ type: 'timeUp' });
      void refresh();
    }, OPTIMISTIC_RUN_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [start, refresh, dispatch]);
  // A run is an answer: once that is over, or was refused, the service knows all there is to know.
  const isAnswered = Boolean(start?.chatId) && !isReplying;
  useEffect(() => {
    if (isAnswered) void refresh().then((report) => report && dispatch({ type: 'timeUp' }));
  }, [isAnswered, refresh, dispatch]);
}

/** The cards of all audiences tell of the run too. */
function useListAfterRun({ summary }: RunState): void {
  const refreshAgents = useAgentContext((store) => store.refreshAgents);
  const endedRunId =
    summary?.is_running === false && summary.latest_run?.finished_at ? summary.latest_run.id : null;
  useEffect(() => {
    if (endedRunId === null) return;
    const look = () => void refreshAgents({ isQuiet: true });
    look();
    const timer = setTimeout(look, SECOND_LOOK_MS);
    return () => clearTimeout(timer);
  }, [endedRunId, refreshAgents]);
}
