import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { ChatContextValue } from '@/conversation/chat-context';
import { readBefore } from '@/core/http/read-before';
import { randomUuid } from '@/core/random-id';
import type { CreditState } from '@/credit/store';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isAgentRunFreePeriod } from '@/design/values/agent-free-period';
import { createChat, withCreatedChat } from '@/navigation/create-chat';
import { findChat } from '@/navigation/find-chat';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { createTempChatConversation, isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { readStreamStatus } from '@/conversation/recovery/stream-status';
import { isBusyState } from '@/conversation/stream-state';
import { updateAgent } from '../calls/agents';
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

const UNKNOWN_AGENT = '未找到对应获客任务';

const refuse = (text: string): null => {
  showGlobalToast(text, 'error');
  return null;
};

/** Every run is an answer in the agent's own chat. */
export function createRuns(store: StoreApi<AgentState>, list: AgentList, stores: RunStores): AgentRuns {
  const { auth, credit, chat, navigation: shell } = stores;
  /** The one start that is under way for an agent; whoever asks again gets its answer. */
  const starting = new Map<number, Promise<number | null>>();

  const known = (id: number) => store.getState().agents.find((agent) => agent.id === id);
  const isBusy = (chatId: number) => isBusyState(chat.getState().getSSEStreamState(chatId));
  async function mayRun(): Promise<boolean> {
    const isMember = () => !credit.getState().account?.member_expired;
    if (isMember() || isAgentRunFreePeriod()) return true;
    // It may have been renewed on the phone.
    await credit.getState().refreshCredit();
    if (!isMember()) refuse('会员已过期，请开通会员后继续使用');
    return isMember();
  }

  /** The agent's runs take place there from now on. */
  async function openOwnChat({ id: agent_id, name }: AcquisitionAgent): Promise<ChatConversation | null> {
    const answer = await createChat(name, agent_id);
    if (answer.error !== undefined) return null;
    const created = answer.data;
    list.change((agents) =>
      agents.map((agent) => (agent.id === agent_id ? { ...agent, schedule_chat_id: created.id } : agent)),
    );
    shell.getState().setConversations((chats) => withCreatedChat(chats, created));
    return created;
  }

  /**
   * The question stands in its chat like a typed one: what cannot be sent can be sent again from there. It takes the place of
   * the same one that was refused before.
   */
  async function ask(chatId: number, message: string): Promise<string> {
    const { getMessages, setMessages } = chat.getState();
    await getMessages(chatId).catch(() => []);
    const id = randomUuid();
    const created_at = new Date().toISOString();
    setMessages(chatId, (messages) => [
      ...messages.filter((other) => !other.failed || other.message !== message),
      { id, type: 'USER', message, created_at, waiting: true },
    ]);
    return id;
  }

  async function start(id: number, options: AgentRunOptions): Promise<number | null> {
    const { leadCount, contactsChoice, onAccepted, onRetry } = options;
    if (!auth.getState().isAuthenticated) return refuse('请先登录');
    let agent = known(id) ?? (await list.refreshAgents()).find((other) => other.id === id);
    if (!agent) return refuse(UNKNOWN_AGENT);
    if (!(await mayRun())) return null;
    if (leadCount !== undefined) {
      const answer = await updateAgent<AgentPromptSlots>(id, {
        prompt_slots: { run: { target_lead_count: leadCount } },
      });
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: '更新找客数量失败' });
        return null;
      }
      agent = answer.data;
      list.replace(agent);
    }
    const chatId = chatOfAgent(agent) ?? (await openOwnChat(agent))?.id;
    if (!chatId || isBusy(chatId)) return chatId ?? null;
    // A run may have been started on another device: a second one would end it, and be paid for as well.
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
    const { accessToken = '', userId } = auth.getState().authData ?? {};
    chat.getState().startSSEStream({
      chatId,
      message,
      waitingMessageId: await ask(chatId, message),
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
        if (accepted) onAccepted?.();
      },
    });
    return chatId;
  }

  function openChat(conversation: ChatConversation): void {
    const { onConversationSelect, handleMobileConversationSelect } = shell.getState();
    const isNarrow = window.matchMedia?.('(max-width: 768px)').matches ?? false;
    (isNarrow ? handleMobileConversationSelect : onConversationSelect)(conversation);
    navigation.navigate(NAVIGATION_ROUTES.CHAT);
  }
  async function openAgentConversation(chatId: number): Promise<void> {
    const found = await findChat(shell, chatId);
    if (found.error !== undefined) showGlobalErrorNotice(found);
    else if (found.data) openChat(found.data);
    else showGlobalToast('未找到对应会话', 'warning');
  }

  return {
    openAgentConversation,
    runAgentHeadless(id, options = {}) {
      const run = starting.get(id) ?? start(id, options).finally(() => starting.delete(id));
      starting.set(id, run);
      return run;
    },

    async runAgentImmediately(id) {
      const agent = known(id);
      if (!agent) return void refuse(UNKNOWN_AGENT);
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
      if (!auth.getState().isAuthenticated) return void refuse('请先登录');
      const agent = known(id);
      if (!agent) return void refuse(UNKNOWN_AGENT);
      const created = (await mayRun()) ? await openOwnChat(agent) : null;
      if (!created) return;
      shell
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
