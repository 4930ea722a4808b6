import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { createChat, withCreatedChat } from '@/navigation/create-chat';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { getAgent } from '../calls/agents';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import { chatOfAgent, withChat } from '../model/run-chat';
import type { AgentList } from './list';

/** Requests a new chat for the agent, once: with two chats, two windows could each start a run. */
export const requestChat = (agent: AcquisitionAgent): Promise<ApiResult<ChatConversation>> =>
  createChat(agent.name, agent.id, {
    isCostly: false,
    read: () => getAgent<AgentPromptSlots>(agent.id),
    find(current) {
      const id = chatOfAgent(current);
      return id === null || id === chatOfAgent(agent)
        ? undefined
        : { id, name: agent.name, agent_id: agent.id };
    },
  });

/** Creates a chat for the agent's runs, in place of an earlier one. Returns null if that fails; `createChat` then notifies the user. */
export async function createAgentChat(
  agent: AcquisitionAgent,
  list: AgentList,
  navigation: StoreApi<NavigationContextValue>,
): Promise<ChatConversation | null> {
  const response = await requestChat(agent);
  if (response.error !== undefined) return null;
  const created = response.data;
  list.change((agents) =>
    agents.map((other) => (other.id === agent.id ? withChat(other, created.id) : other)),
  );
  navigation.getState().setConversations((chats) => withCreatedChat(chats, created));
  return created;
}
