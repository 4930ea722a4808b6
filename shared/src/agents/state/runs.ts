import type { StoreApi } from 'zustand';
import { isBusyState } from '@/conversation/stream-state';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { findChat } from '@/navigation/find-chat';
import { createTempChatConversation, isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { buildAgentRunMessage } from '../model/greeting';
import { chatOfAgent } from '../model/run-chat';
import { createAgentChat } from './agent-chat';
import type { AgentList } from './list';
import { AGENT_NOT_FOUND, createRunStart, failWith, hasValidMembership, type RunStores } from './start-run';
import type { AgentRuns, AgentState } from './types';

/**
 * Starts runs and opens their chats. Each run is an answer in the agent's own chat: `runAgentHeadless` starts one in the background,
 * `runAgentImmediately` opens the chat for it.
 */
export function createRuns(store: StoreApi<AgentState>, list: AgentList, stores: RunStores): AgentRuns {
  const { auth, credit, chat, navigation: navigationStore } = stores;
  const findAgent = (id: number) => store.getState().agents.find((agent) => agent.id === id);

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
    runAgentHeadless: createRunStart(store, list, stores),

    async runAgentImmediately(id) {
      const agent = findAgent(id);
      if (!agent) return void failWith(AGENT_NOT_FOUND);
      const chatId = chatOfAgent(agent);
      if (chatId && isBusyState(chat.getState().getSSEStreamState(chatId)))
        return openAgentConversation(chatId);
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
      if (!(await hasValidMembership(credit))) return;
      const created = await createAgentChat(agent, list, navigationStore);
      if (!created) return;
      // The empty new chat at the top of the list may still belong to an agent; the next new chat must not.
      navigationStore
        .getState()
        .setConversations((chats) => [
          createTempChatConversation(),
          ...chats.filter((other) => !isNewChat(other.id)),
        ]);
      openChat(created);
    },
  };
}
