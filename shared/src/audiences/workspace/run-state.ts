import type { AgentWorkspaceSummary } from '@/agents/calls/runs';
import type { ChatId } from '@/conversation/types';
import type { ProspectCompany } from '@/prospects/data/company';
import { closeTab, NO_TABS, openChatTab, openCompanyTab, type SideTabs } from './side-tabs';

/** The companies of the latest run, of those before it, or all. */
export type Bucket = 'current' | 'past' | 'all';

/** A run that has been started here, until the service tells of it. */
interface Start {
  /** Null until the run has its chat. */
  chatId: ChatId | null;
  /** What was there before; nothing for the first run of a new audience. */
  before?: { runId: number | null; baselineFoundCount: number; bucket: Bucket };
}

/** What is shown of one audience, and how its runs stand. */
export interface RunState {
  summary: AgentWorkspaceSummary | null;
  bucket: Bucket;
  start: Start | null;
  /** The chat of a run that was begun on the page of a new audience. */
  handedChatId: ChatId | null;
  /** The chat of the runs, where it has been deleted: the next run begins another one. */
  goneChatId: ChatId | null;
  /** A run that is found under way is shown at once; one that begins later leaves alone what somebody reads. */
  hasLookedForRun: boolean;
  side: SideTabs;
}
export const FIRST_STATE: RunState = {
  summary: null,
  bucket: 'all',
  start: null,
  handedChatId: null,
  goneChatId: null,
  hasLookedForRun: false,
  side: NO_TABS,
};

export type RunEvent =
  | { type: 'summary'; summary: AgentWorkspaceSummary }
  | { type: 'handOver'; chatId: ChatId }
  /** `baselineFoundCount`: how many companies the latest run has, which is now one of the past. */
  | { type: 'start'; baselineFoundCount: number }
  | { type: 'started'; chatId: ChatId }
  | { type: 'refused' }
  /** The service has had its time to tell of the run. */
  | { type: 'timeUp' }
  | { type: 'bucket'; bucket: Bucket }
  | { type: 'openChat'; chatId: ChatId | null }
  | { type: 'chatGone'; chatId: ChatId }
  | { type: 'openCompany'; company: ProspectCompany }
  | { type: 'activate' | 'close'; key: string }
  | { type: 'closeAll' };

/** The chat in which the audience's runs take place. */
export function runChatOf({ summary, start, goneChatId }: RunState): ChatId | null {
  const chatId = start?.chatId ?? summary?.schedule_chat_id ?? summary?.latest_run?.chat_id ?? null;
  return chatId === goneChatId ? null : chatId;
}

export const isRunning = ({ summary, start }: Pick<RunState, 'summary' | 'start'>): boolean =>
  summary?.is_running === true || start !== null;

/** A new run takes the place of the latest one, and the service still tells of the old one. */
export const awaitingNewRun = ({ summary, start }: Pick<RunState, 'summary' | 'start'>): boolean =>
  start?.before !== undefined && (summary?.latest_run?.id ?? null) === start.before.runId;

function isReported({ before, chatId }: Start, { is_running, latest_run }: AgentWorkspaceSummary): boolean {
  if (is_running) return true;
  if (!latest_run?.finished_at) return false;
  return before ? latest_run.id !== before.runId : latest_run.chat_id === chatId;
}

function takeSummary(state: RunState, summary: AgentWorkspaceSummary): RunState {
  const start = state.start && isReported(state.start, summary) ? null : state.start;
  const next = { ...state, summary, start, hasLookedForRun: true };
  if (state.hasLookedForRun || !summary.is_running) return next;
  const chatId = summary.latest_run?.chat_id ?? summary.schedule_chat_id;
  return { ...next, bucket: 'current', side: openChatTab(state.side, chatId) };
}

export function step(state: RunState, event: RunEvent): RunState {
  const { start, side } = state;
  switch (event.type) {
    case 'summary':
      return takeSummary(state, event.summary);
    case 'handOver':
      return {
        ...state,
        handedChatId: event.chatId,
        bucket: 'current',
        start: { chatId: event.chatId },
        side: openChatTab(side, event.chatId),
      };
    case 'start': {
      const runId = state.summary?.latest_run?.id ?? null;
      const before = { runId, baselineFoundCount: event.baselineFoundCount, bucket: state.bucket };
      return { ...state, bucket: 'current', start: { chatId: null, before }, hasLookedForRun: true };
    }
    case 'started':
      return {
        ...state,
        start: start && { ...start, chatId: event.chatId },
        side: openChatTab(side, event.chatId),
      };
    case 'refused':
      // Whoever has turned to other companies meanwhile stays there.
      return {
        ...state,
        start: null,
        hasLookedForRun: false,
        bucket: state.bucket === 'current' ? (start?.before?.bucket ?? 'current') : state.bucket,
      };
    case 'timeUp':
      return { ...state, start: null };
    case 'bucket':
      return { ...state, bucket: event.bucket };
    case 'openChat':
      return { ...state, side: openChatTab(side, event.chatId) };
    case 'chatGone':
      return { ...state, goneChatId: event.chatId, side: closeTab(side, `chat-${event.chatId}`) };
    case 'openCompany':
      return { ...state, side: openCompanyTab(side, event.company, runChatOf(state)) };
    case 'activate':
      return { ...state, side: { ...side, activeKey: event.key } };
    case 'close':
      return { ...state, side: closeTab(side, event.key) };
    case 'closeAll':
      return { ...state, side: NO_TABS };
  }
}
