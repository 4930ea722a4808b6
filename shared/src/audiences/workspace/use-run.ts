import { useEffect, useReducer, useRef } from 'react';
import type { ContactsChoice } from '@/agents/model/contact-policy';
import { notStartedText } from '@/agents/model/run-chat';
import { useAgentContext } from '@/agents/store';
import { useStreamState } from '@/conversation/use-chat-messages';
import { loadedData, useReading } from '@/core/reading';
import { useRepeatedly } from '@/core/reading/use-repeatedly';
import { useToast } from '@/design/theme';
import { isBusyState } from '@/conversation/stream-state';
import type { ChatId } from '@/conversation/types';
import { readChat } from '@/navigation/api';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import { EVERY_RETURN, useOnReturn } from '@/platform/use-on-return';
import type { AudienceWorkspaceProps } from '../props';
import { computeAudienceBucketCounts, readAudienceReport, type AudienceReport } from './results';
import {
  INITIAL_STATE,
  isRunning,
  runChatOf,
  reduceRunState,
  type RunEvent,
  type RunState,
} from './run-state';

const RUNNING_POLL_MS = 5000;
const IDLE_POLL_MS = 20_000;
/** A started run that the service has not reported after this time is treated as ended. */
const OPTIMISTIC_RUN_TIMEOUT_MS = 90_000;
/** The first list may not include the start or end of a run yet, so it is loaded twice. */
const SECOND_REFRESH_MS = 8000;

type RunInputs = Omit<AudienceWorkspaceProps, 'agentName'>;

/** The state of an audience's runs, polled from the service and updated immediately by runs started here. */
export function useRun({ agentId, autoOpenChatId }: RunInputs) {
  const toast = useToast();
  const runAgent = useAgentContext((store) => store.runAgentHeadless);
  const [state, dispatch] = useReducer(reduceRunState, INITIAL_STATE);

  const { report, refresh } = useReport(agentId);
  const isRunActive = isRunning(state);
  const runChatId = runChatOf(state);
  const isChatDeleted = useIsChatDeleted(runChatId);
  const runChatReplying = useIsReplying(runChatId);
  // A message in the chat may start a run too.
  const startBlocked = isRunActive || runChatReplying;
  useRepeatedly(refresh, startBlocked ? RUNNING_POLL_MS : IDLE_POLL_MS);
  useOnReturn(refresh, EVERY_RETURN);
  useStartExpiry(state, runChatReplying, refresh, dispatch);
  useRefreshList(state);

  // Dispatched while rendering, not in effects, so that no outdated state is shown.
  if (autoOpenChatId !== null && autoOpenChatId !== state.firstRunChatId)
    dispatch({ type: 'firstRun', chatId: autoOpenChatId });
  else if (report?.summary && report.summary !== state.summary)
    dispatch({ type: 'summary', summary: report.summary });
  if (isChatDeleted && runChatId !== null) dispatch({ type: 'chatDeleted', chatId: runChatId });

  const counts = computeAudienceBucketCounts(state, report?.totals ?? {});

  /** Starts a run; returns whether the confirmation can close. After a failure it stays open for a retry. */
  async function startAudienceRun(contactsChoice: ContactsChoice, leadCount: number): Promise<boolean> {
    if (startBlocked) {
      toast.error(notStartedText(isRunActive));
      return true;
    }
    dispatch({ type: 'start', baselineFoundCount: counts.current });
    const startedChatId = await runAgent(agentId, { contactsChoice, leadCount });
    dispatch(startedChatId === null ? { type: 'startFailed' } : { type: 'started', chatId: startedChatId });
    if (startedChatId !== null) void refresh();
    return startedChatId !== null;
  }
  return {
    state,
    dispatch,
    counts,
    /** False until the counts were loaded. */
    areCountsKnown: report !== undefined || isRunActive,
    total: report?.totals[state.bucket],
    isRunActive,
    runChatReplying,
    startBlocked,
    runChatId,
    refreshWorkspace: refresh,
    startAudienceRun,
  };
}
export type Run = ReturnType<typeof useRun>;

/** The audience's last report. A value that fails to load is taken from the report before. */
function useReport(agentId: number) {
  const latestReport = useRef<AudienceReport>(undefined);
  const reading = useReading(
    ['audience at work', agentId],
    () => readAudienceReport(agentId, () => latestReport.current),
    { discardOnClose: true },
  );
  const report = loadedData(reading);
  useEffect(() => {
    latestReport.current = report;
  });
  return { report, refresh: reading.retry };
}

function useIsChatDeleted(chatId: ChatId | null): boolean {
  const id = Number(chatId);
  return useReading(chatId === null ? null : ['chat', id], () => readChat(id)).failure?.status === 404;
}

function useIsReplying(chatId: ChatId | null): boolean {
  const isReplying = useStreamState(chatId ?? NEW_CHAT_ID, isBusyState);
  return chatId !== null && isReplying;
}

type Refresh = () => Promise<AudienceReport | undefined>;

/** Drops a run started here if the service does not report it within the timeout or by the end of its answer. */
function useStartExpiry(
  { start }: RunState,
  isReplying: boolean,
  refresh: Refresh,
  dispatch: (event: RunEvent) => void,
): void {
  useEffect(() => {
    if (!start) return;
    const timer = setTimeout(() => {
      dispatch({ type: 'startExpired' });
      void refresh();
    }, OPTIMISTIC_RUN_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [start, refresh, dispatch]);
  // A run is an answer in the chat; once that has ended or failed, the report is final.
  const isAnswered = Boolean(start?.chatId) && !isReplying;
  useEffect(() => {
    if (isAnswered) void refresh().then((report) => report && dispatch({ type: 'startExpired' }));
  }, [isAnswered, refresh, dispatch]);
}

/** Refreshes the list of audiences when a run starts or ends, or the schedule was switched elsewhere: the list has both. */
function useRefreshList({ summary }: RunState): void {
  const refreshAgents = useAgentContext((store) => store.refreshAgents);
  const run = summary?.latest_run;
  const endedRunId = run?.finished_at ? run.id : null;
  const lastChange = summary && `${summary.is_running ? 'started' : endedRunId} ${summary.schedule_enabled}`;
  useEffect(() => {
    if (lastChange === null) return;
    const refresh = () => void refreshAgents({ isQuiet: true });
    refresh();
    const timer = setTimeout(refresh, SECOND_REFRESH_MS);
    return () => clearTimeout(timer);
  }, [lastChange, refreshAgents]);
}
