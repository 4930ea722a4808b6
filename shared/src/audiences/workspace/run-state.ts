import type { AgentWorkspaceSummary } from '@/agents/calls/runs';
import type { ChatId } from '@/conversation/types';
import type { ProspectCompany } from '@/prospects/data/company';
import { closeTab, NO_TABS, openChatTab, openCompanyTab, type SideTabs } from './side-tabs';

/** The companies of the latest run, of those before it, or all. */
export type Bucket = 'current' | 'past' | 'all';

/** A run started here that the service has not reported yet. */
interface PendingStart {
  /** Null until the run has its chat. */
  chatId: ChatId | null;
  /** The state before the start; undefined for the first run of a new audience. */
  before?: { runId: number | null; baselineFoundCount: number; bucket: Bucket };
}

/** The state of the workspace: runs, selected bucket and open tabs. */
export interface RunState {
  summary: AgentWorkspaceSummary | null;
  bucket: Bucket;
  start: PendingStart | null;
  /** The chat of the first run, if it was started on the page for new audiences. */
  firstRunChatId: ChatId | null;
  /** The chat of the runs if it was deleted; the next run creates a new one. */
  deletedChatId: ChatId | null;
  /** Whether the next summary opens an active run. Later ones leave the view as the user has it. */
  opensActiveRun: boolean;
  side: SideTabs;
}
export const INITIAL_STATE: RunState = {
  summary: null,
  bucket: 'all',
  start: null,
  firstRunChatId: null,
  deletedChatId: null,
  opensActiveRun: true,
  side: NO_TABS,
};

export type RunEvent =
  | { type: 'summary'; summary: AgentWorkspaceSummary }
  /** Opens a new audience with its first run. */
  | { type: 'firstRun'; chatId: ChatId }
  /** `baselineFoundCount` is the number of companies of the previous run. */
  | { type: 'start'; baselineFoundCount: number }
  | { type: 'started'; chatId: ChatId }
  | { type: 'startFailed' }
  /** The started run is no longer expected to be reported by the service. */
  | { type: 'startExpired' }
  | { type: 'bucket'; bucket: Bucket }
  | { type: 'openChat'; chatId: ChatId | null }
  | { type: 'chatDeleted'; chatId: ChatId }
  | { type: 'openCompany'; company: ProspectCompany }
  | { type: 'activate' | 'close'; key: string }
  | { type: 'closeAll' };

/** The chat of the audience's runs. */
export function runChatOf({ summary, start, deletedChatId }: RunState): ChatId | null {
  const chatId = start?.chatId ?? summary?.schedule_chat_id ?? summary?.latest_run?.chat_id ?? null;
  return chatId === deletedChatId ? null : chatId;
}

export const isRunning = ({ summary, start }: Pick<RunState, 'summary' | 'start'>): boolean =>
  summary?.is_running === true || start !== null;

/** Whether the latest run found fewer companies than wanted, and the user cannot pay for another one. */
export const hasRunOutOfPoints = (
  { summary }: Pick<RunState, 'summary'>,
  points: number,
  pointsPerCompany: number,
): boolean => {
  const { latest_run: run, target_lead_count: target } = summary ?? {};
  return !!run?.finished_at && run.found_count < (target ?? 0) && points < pointsPerCompany;
};

/** Whether a new run was started here while the service still reports the previous one. */
export const awaitingNewRun = ({ summary, start }: Pick<RunState, 'summary' | 'start'>): boolean =>
  start?.before !== undefined && (summary?.latest_run?.id ?? null) === start.before.runId;

function isReported(
  { before, chatId }: PendingStart,
  { is_running, latest_run }: AgentWorkspaceSummary,
): boolean {
  if (is_running) return true;
  if (!latest_run?.finished_at) return false;
  return before ? latest_run.id !== before.runId : latest_run.chat_id === chatId;
}

function applySummary(state: RunState, summary: AgentWorkspaceSummary): RunState {
  const start = state.start && isReported(state.start, summary) ? null : state.start;
  const next = { ...state, summary, start, opensActiveRun: false };
  if (!state.opensActiveRun || !summary.is_running) return next;
  const chatId = summary.latest_run?.chat_id ?? summary.schedule_chat_id;
  return { ...next, bucket: 'current', side: openChatTab(state.side, chatId) };
}

export function reduceRunState(state: RunState, event: RunEvent): RunState {
  const { start, side } = state;
  switch (event.type) {
    case 'summary':
      return applySummary(state, event.summary);
    case 'firstRun':
      return {
        ...state,
        firstRunChatId: event.chatId,
        bucket: 'current',
        start: { chatId: event.chatId },
        side: openChatTab(side, event.chatId),
      };
    case 'start': {
      const runId = state.summary?.latest_run?.id ?? null;
      const before = { runId, baselineFoundCount: event.baselineFoundCount, bucket: state.bucket };
      return { ...state, bucket: 'current', start: { chatId: null, before }, opensActiveRun: false };
    }
    case 'started':
      return {
        ...state,
        start: start && { ...start, chatId: event.chatId },
        side: openChatTab(side, event.chatId),
      };
    case 'startFailed':
      return {
        ...state,
        start: null,
        // One may have been started elsewhere meanwhile.
        opensActiveRun: true,
        // Keeps a bucket that the user has selected meanwhile.
        bucket: state.bucket === 'current' ? (start?.before?.bucket ?? 'current') : state.bucket,
      };
    case 'startExpired':
      return { ...state, start: null };
    case 'bucket':
      return { ...state, bucket: event.bucket };
    case 'openChat':
      return { ...state, side: openChatTab(side, event.chatId) };
    case 'chatDeleted':
      return { ...state, deletedChatId: event.chatId, side: closeTab(side, `chat-${event.chatId}`) };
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
