import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { readBeforeAction } from '@/core/http/read-before-action';
import type { CreditState } from '@/credit/store';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';
import type { ChatContextValue } from '@/conversation/chat-context';
import { readStreamStatus } from '@/conversation/recovery/stream-status';
import { isBusyState } from '@/conversation/stream-state';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { pause } from '@/platform/pause';
import { getAgent, updateAgent } from '../calls/agents';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import { chatOfAgent, notStartedText } from '../model/run-chat';
import { createAgentChat } from './agent-chat';
import type { AgentList } from './list';
import { sendRunMessage } from './run-message';
import { takeTurn } from './run-turn';
import type { AgentRunOptions, AgentRuns, AgentState } from './types';

export interface RunStores {
  auth: StoreApi<AuthContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  credit: StoreApi<CreditState>;
  chat: StoreApi<ChatContextValue>;
}

const SENT_CHECK_MS = 200;
export const AGENT_NOT_FOUND = '未找到对应获客任务';

export const failWith = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};

/** Whether the membership has not expired, or runs are free for now; notifies the user if not. */
export async function hasValidMembership(credit: StoreApi<CreditState>): Promise<boolean> {
  const hasMembership = () => !credit.getState().account?.member_expired;
  if (hasMembership() || isAgentRunFreePeriod()) return true;
  // The membership may have been renewed on another device.
  await credit.getState().refreshCredit();
  if (!hasMembership()) failWith('会员已过期，请开通会员后继续使用');
  return hasMembership();
}

/** Reads what a run depends on; returns null after notifying the user. */
async function readLatest<Data>(
  read: () => Promise<ApiResult<Data>>,
  { onRetry }: AgentRunOptions,
): Promise<Data | null> {
  const latest = await readBeforeAction(read);
  if (latest.error === undefined) return latest.data;
  showGlobalErrorNotice(latest, onRetry ? { onRetry } : {});
  return null;
}

/**
 * Returns the function that starts a run and returns its chat. A second run would end the first one and cost points again. So it
 * first looks for a run started in this window (`startRun`), in another one (`startInTurn`) or on another device
 * (`startUnlessAnswering`).
 */
export function createRunStart(
  store: StoreApi<AgentState>,
  list: AgentList,
  { auth, chat, credit, navigation }: RunStores,
): AgentRuns['runAgentHeadless'] {
  /** By agent id, the starts in this window, shared by repeated calls. */
  const starting = new Map<number, Promise<number | null>>();
  const isBusy = (chatId: number) => isBusyState(chat.getState().getSSEStreamState(chatId));

  function startRun(id: number, options: AgentRunOptions = {}): Promise<number | null> {
    const run = starting.get(id) ?? startInTurn(id, options).finally(() => starting.delete(id));
    starting.set(id, run);
    return run;
  }

  /** Waits for other windows that start a run. If one has started, returns its chat, else starts one. */
  async function startInTurn(id: number, options: AgentRunOptions): Promise<number | null> {
    const turn = await takeTurn(id);
    if (turn.startedChatId !== undefined) {
      // Another window reports its run only once the service has accepted it.
      options.onAccepted?.();
      return turn.startedChatId;
    }
    const run = startUnlessAnswering(id, options);
    void run
      .catch(() => null)
      .then(untilSent)
      .then(turn.release);
    return run;
  }

  /** Waits until the service has the run's message. From then on, other windows see in the chat's status that it is answering. */
  async function untilSent(chatId: number | null): Promise<void> {
    if (chatId === null) return;
    const { getMessagesFromMemory: read } = chat.getState();
    const hasWaiting = () => read(chatId).some(({ waiting }) => waiting);
    while (isBusy(chatId) && hasWaiting()) await pause(SENT_CHECK_MS);
  }

  /**
   * Starts a run unless the agent's chat is still answering, perhaps to another device. Returns the chat in both cases, but calls
   * `onAccepted` only for a run that it has started.
   */
  async function startUnlessAnswering(id: number, options: AgentRunOptions): Promise<number | null> {
    const { leadCount } = options;
    // Another window or device may have started a run, or created the chat for the first one.
    const latest = (await findAgent(id)) && (await readLatest(() => getAgent<AgentPromptSlots>(id), options));
    if (!latest) return null;
    list.replace(latest);
    const chatId = chatOfAgent(latest) ?? (await createAgentChat(latest, list, navigation))?.id;
    if (!chatId) return null;
    if (isBusy(chatId)) return chatId;
    const status = await readLatest(() => readStreamStatus(chatId), options);
    if (!status) return null;
    if (status.active) {
      failWith(notStartedText(latest.audience_card?.is_running));
      return chatId;
    }
    const agent = leadCount === undefined ? latest : await saveLeadCount(id, leadCount);
    if (!agent) return null;
    await sendRunMessage({ auth, chat }, agent, chatId, options);
    return chatId;
  }

  /** Returns the agent if the user may run it; null after notifying the user. */
  async function findAgent(id: number): Promise<AcquisitionAgent | null> {
    if (!auth.getState().isAuthenticated) return failWith('请先登录');
    const isWanted = (agent: AcquisitionAgent) => agent.id === id;
    const agent = store.getState().agents.find(isWanted) ?? (await list.refreshAgents()).find(isWanted);
    if (!agent) return failWith(AGENT_NOT_FOUND);
    return (await hasValidMembership(credit)) ? agent : null;
  }

  /** Returns the agent with the new number of companies per run; null after notifying the user. */
  async function saveLeadCount(id: number, leadCount: number): Promise<AcquisitionAgent | null> {
    const response = await updateAgent<AgentPromptSlots>(id, {
      prompt_slots: { run: { target_lead_count: leadCount } },
    });
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: '更新找客数量失败' });
      return null;
    }
    list.replace(response.data);
    return response.data;
  }

  return startRun;
}
