import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ChatContextValue } from '@/conversation/chat-context';
import type { ApiResult } from '@/core/http';
import { awaitResult, GATEWAY_TIMEOUT, LATE_MS } from '@/core/http/lost-response';
import { readBefore } from '@/core/http/read-before';
import { KEPT_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import { randomUuid } from '@/core/random-id';
import type { CreditState } from '@/credit/store';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';
import { createChat, withCreatedChat } from '@/navigation/create-chat';
import { findChat } from '@/navigation/find-chat';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { createTempChatConversation, isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { isUnsent } from '@/conversation/messages/unsent-messages';
import { readStreamStatus } from '@/conversation/recovery/stream-status';
import { isBusyState } from '@/conversation/stream-state';
import type { ChatMessage } from '@/conversation/types';
import { pause } from '@/platform/pause';
import { holdLock, untilReleased } from '@/platform/window-locks';
import { getAgent, updateAgent } from '../calls/agents';
import { isContactPolicyEnabled } from '../model/contact-policy';
import { buildAgentRunMessage } from '../model/greeting';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import { chatOfAgent, STILL_ANSWERING } from '../model/run-chat';
import type { AgentList } from './list';
import type { AgentRunOptions, AgentRuns, AgentState } from './types';

export interface RunStores {
  auth: StoreApi<AuthContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  credit: StoreApi<CreditState>;
  chat: StoreApi<ChatContextValue>;
}

const SENT_CHECK_MS = 200;
const AGENT_NOT_FOUND = '未找到对应获客任务';

/** Where the device stores the chat and message of the last run that it has started. */
const startedKey = (agentId: number) => `sw.agent-run.${agentId}`;

const failWith = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};

/** The actions that start runs. Each run is an answer in the agent's own chat. */
export function createRuns(store: StoreApi<AgentState>, list: AgentList, stores: RunStores): AgentRuns {
  const { auth, credit, chat, navigation: navigationStore } = stores;
  /** Pending starts by agent id, shared by repeated calls. */
  const starting = new Map<number, Promise<number | null>>();

  const findAgent = (id: number) => store.getState().agents.find((agent) => agent.id === id);
  const isBusy = (chatId: number) => isBusyState(chat.getState().getSSEStreamState(chatId));
  async function mayRun(): Promise<boolean> {
    const hasMembership = () => !credit.getState().account?.member_expired;
    if (hasMembership() || isAgentRunFreePeriod()) return true;
    // The membership may have been renewed on another device.
    await credit.getState().refreshCredit();
    if (!hasMembership()) failWith('会员已过期，请开通会员后继续使用');
    return hasMembership();
  }

  /**
   * Creates a chat for the agent, in which its runs take place from now on. After a 504, the next attempt waits for the first
   * one's chat: with two, windows would start runs in different chats.
   */
  async function createAgentChat(agent: AcquisitionAgent): Promise<ChatConversation | null> {
    const { id: agent_id, name } = agent;
    const [creation] = unansweredRequests.begin('agent-chat', [String(agent_id)], { ms: KEPT_MS });
    const findNewChat = (current: AcquisitionAgent) => {
      const id = chatOfAgent(current);
      return id === null || id === chatOfAgent(agent) ? undefined : { id, name, agent_id };
    };
    const late = creation?.isRepeated
      ? await awaitResult(() => getAgent<AgentPromptSlots>(agent_id), findNewChat, LATE_MS)
      : undefined;
    const response: ApiResult<ChatConversation> = late
      ? { data: late, status: 200 }
      : await createChat(name, agent_id);
    if (response.status !== GATEWAY_TIMEOUT) unansweredRequests.forget(creation?.token ?? '');
    if (response.error !== undefined) return null;
    const created = response.data;
    list.change((agents) =>
      agents.map((other) => (other.id === agent_id ? { ...other, schedule_chat_id: created.id } : other)),
    );
    navigationStore.getState().setConversations((chats) => withCreatedChat(chats, created));
    return created;
  }

  /**
   * Adds the message to the chat as if typed, so that the user can resend it there after a failure. An equal message that is
   * unsent keeps its id, by which the service recognizes it. Returns null if the service has received that one after all.
   */
  async function addMessage(chatId: number, message: string): Promise<string | null> {
    const { getMessages, getMessagesFromMemory, refreshMessagesFromServer, setMessages } = chat.getState();
    await getMessages(chatId).catch(() => []);
    const isEqual = (other: ChatMessage) => isUnsent(other) && other.message === message;
    const findUnsent = () => getMessagesFromMemory(chatId).find(isEqual);
    const isRepeated = findUnsent() !== undefined;
    if (isRepeated)
      await refreshMessagesFromServer(chatId, { preferServerOnRecovery: true }).catch(() => undefined);
    const unsent = findUnsent();
    if (isRepeated && !unsent) return null;
    const id = String(unsent?.id ?? randomUuid());
    const created_at = new Date().toISOString();
    setMessages(chatId, (messages) => [
      ...messages.filter((other) => !isEqual(other)),
      { ...unsent, id, type: 'USER', message, created_at, waiting: true, failed: false },
    ]);
    return id;
  }

  async function start(id: number, options: AgentRunOptions): Promise<number | null> {
    const { leadCount, contactsChoice, onAccepted, onRetry } = options;
    if (!auth.getState().isAuthenticated) return failWith('请先登录');
    let agent = findAgent(id) ?? (await list.refreshAgents()).find((other) => other.id === id);
    if (!agent) return failWith(AGENT_NOT_FOUND);
    if (!(await mayRun())) return null;
    if (leadCount !== undefined) {
      const response = await updateAgent<AgentPromptSlots>(id, {
        prompt_slots: { run: { target_lead_count: leadCount } },
      });
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '更新找客数量失败' });
        return null;
      }
      agent = response.data;
      list.replace(agent);
    }
    if (chatOfAgent(agent) === null) {
      // Another window or device may have started the first run.
      const current = await readBefore(() => getAgent<AgentPromptSlots>(id));
      if (current.error !== undefined) {
        showGlobalErrorNotice(current, onRetry ? { onRetry } : {});
        return null;
      }
      agent = current.data;
      list.replace(agent);
    }
    const chatId = chatOfAgent(agent) ?? (await createAgentChat(agent))?.id;
    if (!chatId || isBusy(chatId)) return chatId ?? null;
    // Another device may have started a run; a second one would end it and be charged too.
    const status = await readBefore(() => readStreamStatus(chatId));
    if (status.error !== undefined) {
      showGlobalErrorNotice(status, onRetry ? { onRetry } : {});
      return null;
    }
    if (status.data.active) {
      showGlobalToast(STILL_ANSWERING, 'error');
      return chatId;
    }
    const message = buildAgentRunMessage(leadCount);
    const waitingMessageId = await addMessage(chatId, message);
    if (waitingMessageId === null) {
      onAccepted?.();
      return chatId;
    }
    const { accessToken = '', userId } = auth.getState().authData ?? {};
    chat.getState().startSSEStream({
      chatId,
      message,
      waitingMessageId,
      accessToken,
      userId,
      isResume: false,
      is_tendata_enabled: true,
      is_hunter_enabled: contactsChoice
        ? contactsChoice !== 'self'
        : isContactPolicyEnabled(agent.prompt_slots ?? {}),
      ...(contactsChoice ? { contacts_choice: contactsChoice } : {}),
      execution_source: 'agent_manual',
      onSettled(accepted) {
        if (!accepted) return;
        writeItemSync('localStorage', startedKey(id), `${chatId} ${waitingMessageId}`);
        onAccepted?.();
      },
    });
    return chatId;
  }

  /**
   * Starts a run when no other window is starting one. They wait until the service has its message, because only then does the
   * status of the chat tell them of it. Who has pressed meanwhile gets that run, even if it has ended by then.
   */
  async function startAlone(id: number, options: AgentRunOptions): Promise<number | null> {
    const { getMessagesFromMemory } = chat.getState();
    const lock = `sw.agent-run.${id}`;
    const readStarted = () => readItemSync('localStorage', startedKey(id));
    const startedBefore = readStarted();
    await untilReleased(lock);
    const started = readStarted();
    if (started !== null && started !== startedBefore) {
      options.onAccepted?.();
      return Number.parseInt(started, 10);
    }
    const release = holdLock(lock);
    const run = start(id, options);
    const isSending = (chatId: number | null) =>
      chatId !== null && isBusy(chatId) && getMessagesFromMemory(chatId).some(({ waiting }) => waiting);
    const releaseWhenSent = async () => {
      const chatId = await run.catch(() => null);
      while (isSending(chatId)) await pause(SENT_CHECK_MS);
      release();
    };
    void releaseWhenSent();
    return run;
  }

  function openChat(conversation: ChatConversation): void {
    const { onConversationSelect, handleMobileConversationSelect } = navigationStore.getState();
    const isNarrow = window.matchMedia?.('(max-width: 768px)').matches ?? false;
    (isNarrow ? handleMobileConversationSelect : onConversationSelect)(conversation);
    navigation.navigate(NAVIGATION_ROUTES.CHAT);
  }
  async function openAgentConversation(chatId: number): Promise<void> {
    const found = await findChat(navigationStore, chatId);
    if (found.error !== undefined) showGlobalErrorNotice(found);
    else if (found.data) openChat(found.data);
    else showGlobalToast('未找到对应会话', 'warning');
  }

  return {
    openAgentConversation,
    runAgentHeadless(id, options = {}) {
      const run = starting.get(id) ?? startAlone(id, options).finally(() => starting.delete(id));
      starting.set(id, run);
      return run;
    },

    async runAgentImmediately(id) {
      const agent = findAgent(id);
      if (!agent) return void failWith(AGENT_NOT_FOUND);
      const chatId = chatOfAgent(agent);
      if (chatId && isBusy(chatId)) return openAgentConversation(chatId);
      chat.getState().enqueueComposerIntent({
        presetChatInput: buildAgentRunMessage(),
        autoSend: true,
        ...(chatId
          ? { targetConversationId: chatId }
          : { forceNewChat: true, agentId: id, agentName: agent.name }),
      });
      navigation.navigate(NAVIGATION_ROUTES.CHAT);
    },

    async startNewConversation(id) {
      if (!auth.getState().isAuthenticated) return void failWith('请先登录');
      const agent = findAgent(id);
      if (!agent) return void failWith(AGENT_NOT_FOUND);
      const created = (await mayRun()) ? await createAgentChat(agent) : null;
      if (!created) return;
      navigationStore
        .getState()
        .setConversations((chats) => [
          createTempChatConversation(),
          created,
          ...chats.filter(({ id: other }) => !isNewChat(other) && other !== created.id),
        ]);
      openChat(created);
    },
  };
}
